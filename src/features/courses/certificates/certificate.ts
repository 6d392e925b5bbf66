import { computed, ref } from 'vue'
import { quietly, succeeded } from '@/core/answers'
import { useLoading } from '@/core/loading'
import { oneAtATime } from '@/core/taps'
import { same } from '@/platform/basics'
import { actionSheet, toast, withLoading } from '@/platform/feedback'
import { fileAt, saveToAlbum } from '@/platform/media'
import { usePage } from '@/platform/pages'
import { certificateDetail, drawCertificate } from './api'

/** The certificates that may be generated more than once. */
const RENEWABLE = [44, 45, 51]

export function useCertificate() {
  const page = usePage<'/pages/min/writeWork/xiazaizhengshu'>()
  const { id } = page.query
  const picture = ref(page.note.certificate as string | undefined)
  const detail = useLoading(
    () => certificateDetail({ id }),
    ({ response_data: record }) => {
      if (!record?.id) return undefined
      picture.value = record.certificate || record.thumb
      return record
    },
  )
  page.onLoad(detail.again)

  /** Nothing where it can't be generated again. */
  const generateText = computed(() => {
    if (same(detail.value?.is_generate, 1)) return '生成证书'
    return RENEWABLE.includes(Number(detail.value?.id)) ? '重新生成证书' : ''
  })

  const generate = oneAtATime(async () => {
    const answer = await withLoading('生成中...', drawCertificate({ id }))
    if (!succeeded(answer)) return
    picture.value = answer.info?.certificate ?? picture.value
    await detail.again()
  })

  const save = oneAtATime(async () => {
    const file = picture.value && (await quietly(fileAt(picture.value)))
    if (!file) return toast('保存失败!')
    await saveToAlbum(file).then(
      () => toast('保存成功!'),
      () => toast('保存失败!'),
    )
  })

  async function offerSaving() {
    if ((await actionSheet(['下载证书'])) === 0) await save()
  }

  return { detail, picture, generateText, generate, save, offerSaving }
}
