import { succeeded } from '@/core/answers'
import type { Outcome } from '@/core/endpoints'
import { useLoading } from '@/core/loading'
import { oneAtATime } from '@/core/taps'
import { agrees, toast } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { openSettings, setAutoAccept, setListening, setVouchers } from './api'

const PUBLISHING = '/pages/new_counsel/release/index'
const SETTERS = { is_open_now: setListening, isauto: setAutoAccept, iscoupons: setVouchers }
export type SwitchName = keyof typeof SETTERS

export function useConsultSettings() {
  const record = useLoading(openSettings, answer => answer.data ?? {})

  /** The switch moves at once, and back unless the server agrees. Each request carries the whole record. */
  const turn = oneAtATime(async (name: SwitchName, on: boolean) => {
    const before = record.value
    record.value = { ...before, [name]: on ? 1 : 2 }
    let agreed = false
    try {
      const answer: Outcome & { txt?: string } = await SETTERS[name](record.value)
      agreed = succeeded(answer)
      if (!agreed) return
      if (!answer.txt) void toast(on ? '开启成功' : '关闭成功')
      else if (await agrees({ text: answer.txt, ok: '去发布', cancel: '稍后' })) pages.open(PUBLISHING)
    } finally {
      if (!agreed) record.value = before
    }
  })

  return { record, turn }
}
