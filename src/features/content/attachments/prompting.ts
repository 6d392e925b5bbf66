import { computed, reactive, ref } from 'vue'
import { NO_CONNECTION } from '@/core/loading'
import { Pressed } from '@/features/kit/notices/boxes'
import type IntegralBox from '@/features/kit/notices/IntegralBox.vue'
import { toast, withLoading } from '@/platform/feedback'
import { type AttachmentType, CARD, manageAttachments, POSTSCRIPT } from './kinds'
import type { OwnAttachments } from './own'

const WORDING = {
  [CARD]: {
    oNtest: '创建名片',
    oKtest: '直接发布',
    info_currency: '一张小小的名片，可以开启您的专业形象，能让您的每次分享都成为连接潜在客户的桥梁。',
  },
  [POSTSCRIPT]: {
    oNtest: '添加介绍',
    oKtest: '直接发布',
    info_currency: '为这篇文章附上个人介绍，可以让读者在阅读前了解您的背景，建立初步信任，提升内容说服力。',
  },
}
const BOX = 'user_massage_tong'

/** Who publishes without a card or a postscript is offered to make one first, until they say once that they want none. */
export function useAttachmentPrompt(attachments: OwnAttachments, notices: () => InstanceType<typeof IntegralBox> | null) {
  const missing = ref<AttachmentType>()
  let asks = true

  return reactive({
    missing,
    wording: computed(() => missing.value && WORDING[missing.value]),
    /** The ids that go with the article; nothing while the author is asked, or where the lists don't load. */
    async attached() {
      if (!attachments.areKnown()) await withLoading('加载中', attachments.load())
      if (!attachments.areKnown()) return void toast(NO_CONNECTION)
      const [card, postscript] = [attachments.of[CARD].selected, attachments.of[POSTSCRIPT].selected]
      missing.value = !card?.thumb?.trim() ? CARD : !postscript?.title?.trim() ? POSTSCRIPT : undefined
      if (asks && missing.value) return void notices()?.onShowBox(BOX)
      return { card_id: card?.id, postscript_id: postscript?.id }
    },
    /** True for "直接发布". */
    pressed(code: number) {
      notices()?.onHideBox(BOX)
      if (code === Pressed.no && missing.value) manageAttachments(missing.value)
      if (code === Pressed.yes) asks = false
      return code === Pressed.yes
    },
  })
}
