import { succeeded } from '@/core/answers'
import { useLoading } from '@/core/loading'
import { oneAtATime } from '@/core/taps'
import { toast } from '@/platform/feedback'
import { openSettings, setAutoAccept, setListening, setVouchers } from './api'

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
      agreed = succeeded(await SETTERS[name](record.value))
    } finally {
      if (agreed) void toast(on ? '开启成功' : '关闭成功')
      else record.value = before
    }
  })

  return { record, turn }
}
