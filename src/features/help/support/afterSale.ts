import { computed, reactive } from 'vue'
import { listOf } from '@/core/answers'
import { useLoading } from '@/core/loading'
import { useSaving } from '@/core/saving'
import { currentMember } from '@/core/session'
import { isMobile } from '@/core/text'
import { usePage } from '@/platform/pages'
import { addAfterSale, type AfterSaleReason, afterSaleReasons } from './api'

/** The order lists count consultations as 1 and courses as 2; the after-sale service has them the other way round. */
const kindSent = (kind: string) => (kind === '1' ? '2' : kind === '2' ? '1' : kind)

export function useAfterSale() {
  const page = usePage<'/pages/min/setting/afterSale'>()
  const order = { order_id: page.query.order_id ?? '', order_type: kindSent(page.query.order_type ?? '') }

  const offered = useLoading(
    () => afterSaleReasons({ type: order.order_type }),
    answer => listOf(answer.response_data?.lists),
  )
  page.onLoad(offered.again)

  const form = reactive({
    reason: undefined as AfterSaleReason | undefined,
    mobile: String(currentMember()?.mobile ?? ''),
    content: '',
    photos: [] as string[],
  })

  function send() {
    const { reason, mobile, content, photos } = form
    return addAfterSale({ ...order, reason_id: reason!.id, content, thumb: photos.join(), audio: '', mobile })
  }
  const saving = useSaving(send, {
    checks: () => [
      [form.reason, '售后原因不能为空！'],
      [form.mobile, '联系方式不能为空'],
      [isMobile(form.mobile), '联系方式有误，重新填写'],
      [form.content.length >= 15, '售后说明不能低于15字！'],
    ],
    done: '提交成功！',
    icon: 'success',
  })

  return {
    form,
    reasons: computed(() => offered.value ?? []),
    retryReasons: () => offered.state === 'failed' && offered.again(),
    ...saving,
  }
}
