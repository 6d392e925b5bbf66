import { isOk, saysLoggedOut, succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { type Loading, useLoading } from '@/core/loading'
import { oneAtATime } from '@/core/taps'
import { toast, withLoading } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { archiveInfo, saveArchive } from './api'
import { type ArchiveForm, type ArchiveQuestion, newArchive, readArchive } from './archiveForm'

interface Shown {
  form: ArchiveForm
  /** Why a client's form is blank. */
  lack?: string
}

/** A refusal counts as "no archive yet". Any other failure stays one: a new form would overwrite the stored archive. */
async function getArchiveInfo(member_id: string) {
  const answer = await archiveInfo({ member_id })
  return isOk(answer) || answer.code == null || saysLoggedOut(answer) ? answer : { code: 1, msg: answer.msg, data: undefined }
}

/** The member's own archive to fill in, or with `tit` 2 a client's to read. */
export function useArchive(rewarded: (points: Numeric) => void) {
  const page = usePage<'/pages/min/Order_center/daiok'>()
  const { tit, member_id = '' } = page.query
  const viewing = tit === '2'
  let id: Numeric = ''

  const archive: Loading<Shown> = useLoading(
    () => getArchiveInfo(viewing ? member_id : ''),
    ({ data, msg }): Shown => {
      const stored = readArchive(data?.content)
      if (stored) id = data!.id
      // A new form's ticks must not pass for the client's answers.
      if (!stored && viewing) return { form: newArchive([]), lack: (!data && msg) || '暂无档案' }
      return { form: stored ?? archive.value?.form ?? newArchive() }
    },
  )
  if (viewing) page.setTitle('档案')
  if (tit) page.onLoad(archive.again)
  else archive.value = { form: newArchive() }

  function tick({ options }: ArchiveQuestion, chosen: number) {
    for (const [index, option] of options.entries()) option.checked = index === chosen
  }

  const submitForm = oneAtATime(async () => {
    const answer = await withLoading('', saveArchive({ id, content: JSON.stringify(archive.value?.form, null, 2) }))
    if (!succeeded(answer)) return
    void toast('提交成功')
    if (Number(answer.integral) > 0) rewarded(answer.integral!)
    await archive.again()
  })

  return { archive, viewing, tick, submitForm }
}
