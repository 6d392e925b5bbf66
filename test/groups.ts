import { groupById } from '@server/messaging/groups'
import { records } from '@server/messaging/records'
import { CIRCLE } from '@server/messaging/seed'
import { tipText } from '@/features/chat/groups/tips'
import { TIP } from '@/features/kit/sending/cards'
import type { GroupMember } from '@/platform/im'
import type { App } from './app'

/** The seeded group: the counsellor owns it, 101 helps, and the client is a plain member. */
export const circle = () => groupById(CIRCLE)

export const giveRole = (userId: string, role: GroupMember['role']) => void circle().members.set(userId, { role, nameCard: '' })

/** The grey lines of a group's history. */
export const tipsIn = (groupID = CIRCLE) =>
  records()
    .messages.filter(({ to }) => to === groupID)
    .flatMap(({ content: { type, payload } }) => {
      if (type === 'TIMGroupTipElem') return tipText(payload)
      return type === 'TIMCustomElem' && payload.data === TIP ? payload.description : []
    })

/** Each row of a member list: its words, then those of its buttons. */
export const rowsOf = (app: App) =>
  app.all('.members li').map(row => [...row.children].flatMap(part => part.textContent.trim() || []).join(' '))

/** Taps a button in the row that holds `name`. */
export async function tapInRow(app: App, name: string, text: string) {
  const row = app.all('.members li').find(one => one.textContent.includes(name))
  ;[...row!.querySelectorAll<HTMLElement>('.btn')].find(button => button.textContent.trim() === text)!.click()
  await app.wait()
}
