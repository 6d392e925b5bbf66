import type { Numeric } from '@/core/endpoints'
import { toCny } from '@/core/money'
import { cover, liveVideo, slide } from '../../samples/addresses'
import type { Appointment, Room, Show } from './lives'
import { daysAgo, nextId, SEEDS_FROM } from '../state'
import { NEIGHBOUR_IDS } from '../account/townsfolk'

/** The `roomtypegroup` of rooms that are anchored from a browser. */
export const BROWSER_ANCHORED = 99

export const roomNumberFor = (anchorId: Numeric) => `LiveRoom${10_000_000 + Number(anchorId)}`

const room = (anchorId: number, title: string, own: Partial<Room> = {}): Room => ({
  number: roomNumberFor(anchorId),
  flowNumber: `flow${10_000_000 + anchorId}`,
  anchorId,
  title,
  cover: cover(anchorId, 'live', title),
  introduction: '',
  topic: '',
  access: { coins: 0, password: '', groups: [] },
  announcements: [],
  courseware: [],
  admins: new Set(),
  mutes: new Map(),
  appointments: [],
  ...own,
})

/** The terms on which the live was announced are those of its room. */
export const browserRoomFor = ({ anchorId, cover }: Room, live: Appointment, number: string): Room =>
  room(anchorId, live.title, {
    number,
    flowNumber: '',
    cover: live.cover ?? cover,
    introduction: live.introduction ?? '',
    access: { coins: toCny(live.price), password: live.password ?? '', groups: live.groups ?? [] },
    liveId: live.id,
    documents: number === FREE_LIVE ? DOCUMENTS() : documentsOf(live),
    before: [],
  })

const COURSEWARE = [
  slide(1, '为什么睡不着', '越想睡，大脑越警觉'),
  slide(2, '睡前一小时', '调暗灯光，放下手机'),
  slide(3, '四六呼吸法', '吸气四拍，呼气六拍'),
]

const DOCUMENTS = () => [
  { id: SEEDS_FROM.live + 120, title: '睡眠卫生.pdf', inUse: true, slides: COURSEWARE },
  {
    id: SEEDS_FROM.live + 121,
    title: '放松引导词.pdf',
    inUse: true,
    slides: [slide(4, '找个舒服的姿势', '双脚放平，肩膀放松'), slide(5, '把注意力放在呼吸上', '不用改变它，只是看着它')],
  },
]

/** The courseware that the anchor has added on a phone. */
const documentsOf = ({ courseware: slides = [] }: Appointment) =>
  slides.length ? [{ id: nextId(), title: '课件', inUse: true, slides }] : []

const TALK = ['老师晚上好', '刚下班，正好赶上', '跟着做了几次，肩膀松下来了']

/** A show that nobody pushes: a sample video stands in for its anchor's camera. */
function looping(anchorId: number, roomtype = 0): Show {
  const viewers = NEIGHBOUR_IDS.slice(anchorId % 10, (anchorId % 10) + 6)
  const begunAt = daysAgo(0.01)
  return {
    id: anchorId,
    roomNumber: roomNumberFor(anchorId),
    kind: 'pushed',
    title: '',
    roomtype,
    begunAt,
    loop: liveVideo(anchorId),
    figures: { likes: 3 * anchorId, visitors: anchorId - 60, mostOnline: viewers.length },
    visits: new Map(viewers.map(memberId => [memberId, { id: memberId, cameAt: begunAt, signedInAt: begunAt, letIn: true }])),
    ticketHolders: new Set(),
    lines: TALK.map((text, index) => ({ id: `seeded-${anchorId}-${index}`, memberId: viewers[index]!, text, at: begunAt })),
    wins: [],
  }
}

const onAir = (anchorId: number, title: string, own: Partial<Room>, roomtype?: number) =>
  room(anchorId, title, { introduction: '找个舒服的姿势，我们慢慢来。', show: { ...looping(anchorId, roomtype), title }, ...own })

/** In so many days, at eight in the evening. */
const scheduled = (nth: number, title: string, inDays: number, own: Partial<Appointment> = {}): Appointment => ({
  id: SEEDS_FROM.live + 100 + nth,
  kind: 'pushed',
  title,
  at: new Date(daysAgo(-inDays) * 1000).setHours(20, 0, 0, 0) / 1000,
  roomtype: 0,
  roomtypegroup: 0,
  cover: cover(nth, 'live', title),
  price: 0,
  ...own,
})

const reserved = (times: number) =>
  NEIGHBOUR_IDS.slice(0, times).map((memberId, index) => ({ id: SEEDS_FROM.live + 300 + index, memberId, calendarId: '' }))

/** The room of a live that is anchored from a browser. */
export const FREE_LIVE = '60010007'

const fromBrowser = (roomNumber: string) => ({ roomtypegroup: BROWSER_ANCHORED, roomNumber })

/** The third is for fans, of whom the client is one; the last two can't be started on a phone. */
const schedule = () => [
  scheduled(4, '睡前十五分钟', 1, { introduction: '<p>灯光调暗，跟着声音慢慢放松。听着睡着了也没关系。</p>' }),
  scheduled(5, '周末连麦答疑', 3, { kind: 'interactive' }),
  scheduled(6, '粉丝见面会', 4, { kind: 'interactive', groups: ['1'], password: '135790', bookedBy: reserved(6) }),
  scheduled(7, '催眠师公开课', 5, fromBrowser(FREE_LIVE)),
  scheduled(8, '深度放松工作坊', 7, { ...fromBrowser('60010008'), price: 990, bookedBy: reserved(8) }),
]

export const seededRooms = () => [
  room(3, '周三晚的催眠放松课', { courseware: COURSEWARE, appointments: schedule() }),
  room(2, '把心里的话说完'),
  room(101, '今夜，听你说', { appointments: [scheduled(1, '今夜，听你说', 2, { bookedBy: reserved(7) })] }),
  onAir(
    102,
    '今晚好好睡',
    {
      topic: '今晚主题：睡前十分钟放松',
      announcements: ['欢迎来到直播间，请友善发言', '每周二、周四晚八点开播'],
      courseware: COURSEWARE,
    },
    7,
  ),
  onAir(103, '好好说话练习课', { access: { coins: 0, password: '123456', groups: [] } }),
  onAir(104, '读懂青春期', { access: { coins: 10, password: '', groups: [] } }),
  onAir(105, '咨询师督导小组', { barred: '该直播间暂不对外开放' }),
  room(106, '下班后的十分钟', { appointments: [scheduled(2, '周五，早点收工', 3, { bookedBy: reserved(5) })] }),
  room(107, '和情绪待一会儿', { appointments: [{ ...scheduled(3, '周末情绪急救箱', 4), kind: 'interactive' }] }),
]
