import { stepOn } from '@/core/current'
import type { Paging } from '@/core/paging'
import { oneAtATime, singleTap } from '@/core/taps'
import { openChat } from '@/features/kit/sending/openChat'
import { toGroup } from '@/features/kit/sending/targets'
import { same } from '@/platform/basics'
import { pages, usePage } from '@/platform/pages'
import { GrabRefusal, grabOrder, inGroupChat, type ReceivingRecord } from './api'

const PUBLISHING_OPENS_AFTER = 1200
/** The `types` of the publishing page, for what the counsellor lacks. */
const TO_PUBLISH: Record<string, number> = { [GrabRefusal.noService]: 1, [GrabRefusal.noPackage]: 2 }

export const openGrabbed = () => pages.open('/pages/min/Order_center/Graborders')
export const openOrderGroup = (groupId: string) => openChat(toGroup(groupId), { isTarot: 1 })

/** `groupId`: the chat in which the order is served, where it has one. */
export interface Grabbed {
  text?: string
  groupId?: string
}

export function useGrab(list: Paging<ReceivingRecord>, announce: (grabbed: Grabbed) => void) {
  const page = usePage()

  return singleTap(
    oneAtATime(async (row: ReceivingRecord) => {
      const request = grabOrder({ id: row.id })
      const grabbed = await stepOn(list.again, request)
      const answer = await request
      const types = TO_PUBLISH[Number(answer.code)]
      if (grabbed) {
        list.drop(row)
        announce({ text: answer.msg, groupId: inGroupChat(row.mode) ? answer.group_id : undefined })
      } else if (same(answer.code, GrabRefusal.gone)) list.drop(row)
      else if (types) page.laterIfOnTop(PUBLISHING_OPENS_AFTER, () => pages.open('/pages/new_counsel/release/index', { types }))
    }),
  )
}
