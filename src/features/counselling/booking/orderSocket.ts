import { onScopeDispose } from 'vue'
import type { Numeric } from '@/core/endpoints'
import { http } from '@/platform/http'
import { usePage } from '@/platform/pages'
import { settings } from '@/platform/settings'
import type { SlotOrder } from './slotOrder'

/** The line over which a counsellor is told of a new order. Without it the order goes on all the same. */
export function useOrderSocket(member_id: Numeric, counsellorId: Numeric) {
  let line: ReturnType<typeof http.socket> | undefined
  let isOpen = false

  const say = (to_member_id: Numeric, msgdata: object) =>
    isOpen && line?.send(JSON.stringify({ msgname: '1', to_member_id, msgdata }))

  function connect() {
    if (line) return
    const own = (line = http.socket(`${settings.websocket}?${new URLSearchParams({ member_id: String(member_id) })}`))
    own.onOpen(() => {
      isOpen = true
      say(0, { sn: '服务器打开正常' })
    })
    own.onClose(() => line === own && close())
  }

  function close() {
    const closing = line
    line = undefined
    isOpen = false
    closing?.close()
  }

  usePage().onHide(close)
  onScopeDispose(close)

  const announce = ({ sn, detail }: SlotOrder) =>
    say(counsellorId, { sn, member_id, created_time: new Date(), star_time: detail })
  return { connect, announce }
}
