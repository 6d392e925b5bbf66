/** The lives in a member's own calendar. On iOS it is left alone. */
import { currentMember } from '@/core/session'
import { calendar } from '@/platform/calendar'
import { device } from '@/platform/device'
import { momentIn } from '@/platform/serverClock'

const HOW_TO_ENTER = '点击↑上方链接打开Quarnivox，即可进入直播间；开播时间为主播设置，仅供参考；'
const TITLE = '【Quarnivox】直播预约@'

/** Puts a live into the phone's calendar, under the member's own name or under `name`. */
export async function addReminder(time: string, link: string, name = currentMember()?.nickname ?? '') {
  if (device.platform === 'ios') return
  await calendar.add({ title: TITLE + name, link, note: link + HOW_TO_ENTER, start: momentIn(time) })
}

/** The server keeps no entry's id, so it is found by its time. Of two at the same minute, one stays. */
export async function removeReminder(time: string) {
  if (device.platform === 'ios') return
  const reminder = (await calendar.list()).find(({ title, start }) => title.startsWith(TITLE) && start === momentIn(time))
  if (reminder) await calendar.remove(reminder.id)
}
