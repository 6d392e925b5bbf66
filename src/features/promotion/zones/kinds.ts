/** How each kind of promotion list draws a row, and where its taps lead. */
import { succeeded } from '@/core/answers'
import { vipState } from '@/core/api'
import { known, projectType } from '@/core/text'
import { same } from '@/platform/basics'
import { modal, toast } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { MEMBERS_ZONE, type ZoneRow } from './api'
import { openingText } from './opening'
import { ZoneKind } from './zone'

export const Ask = { cancel: 3, invite: 9 } as const

/** Without `open` or `ask`, a tap emits the list's `OnClick`. */
export interface RowButton {
  text: string
  open?(): unknown
  /** What the page is asked to do: join the bargain, or an `Ask`. */
  ask?: 'join' | number
}

export interface RowLook {
  /** Its picture is `thumb`, and higher. */
  tall?: boolean
  price?: 'discounted' | 'flash' | 'zone'
  lines?: (string | false)[]
  /** The start of the bottom line. */
  foot?: { text?: string; tone?: 'good' | 'bad' | 'price' }
  label?: string
  buttons?: (RowButton | false)[]
  /** A group buy that still looks for people. */
  gathering?: boolean
  open?(): unknown
}

const GROUP_STATES: RowLook['foot'][] = [
  { text: '拼团中', tone: 'good' },
  { text: '拼团成功', tone: 'good' },
  { text: '拼团失败', tone: 'bad' },
  { text: '已上课' },
]
const ENROLMENT_STATES: RowLook['foot'][] = [{ text: '已报课', tone: 'good' }, {}, { text: '已退款', tone: 'bad' }]
const CLASS_STATES: RowLook['foot'][] = [
  { text: '已报课', tone: 'good' },
  { text: '已开课', tone: 'good' },
  { text: '未开课', tone: 'bad' },
  { text: '已上课' },
]
const FREE: RowLook['foot'] = { text: '免费', tone: 'price' }
const stateIn = (states: RowLook['foot'][], row: ZoneRow) => states[Number(row.status) - 1]

const COURSE = '/pages/course/courseDetail/index'
const SUPERVISION = '/pages/min/Du/Supervision'
const SUPERVISIONS = '/pages/min/Du/dlist/dlist'

const NO_MEMBER = {
  title: '拼团专区仅限会员',
  text: '您还不是会员。同一门课程也可以在它的课程页发起或参与拼团。',
  ok: '去课程页拼团',
  cancel: '开通会员',
}

async function openForMembers({ id: open_id, project_type }: ZoneRow, istype: number) {
  const answer = await vipState()
  if (!succeeded(answer)) return
  if (same(answer.data?.isvip, 1)) return pages.open(COURSE, { open_id, project_type, istype })
  const chosen = istype === ZoneKind.groups && (await modal(NO_MEMBER))
  if (chosen === 'ok') return pages.open(COURSE, { open_id, project_type })
  if (chosen === 'dismissed') return
  if (!chosen) void toast('本专区仅限会员')
  return pages.go(answer.data?.url)
}

function enrolment(row: ZoneRow): RowLook {
  const enrolled = same(row.status, 1)
  const offered = same(row.istrue, 2)
  const retrain = (fxtype: number) => () => pages.open(SUPERVISIONS, { istype: 18, ids: row.id, fxtype })
  const chat = () => pages.open('/TUIKit/TUI-Chat/chat', { conversationID: `C2C${row.member_id}`, type: 9 })
  return {
    tall: true,
    lines: [
      Number(row.price) > 0 && `¥${row.price}`,
      `下单时间：${row.pay_time ?? ''}`,
      openingText(row),
      Number(row.give_member_id) > 0 && `赠送人：${row.give_member_name ?? ''}`,
    ],
    foot: stateIn(ENROLMENT_STATES, row),
    buttons: [
      enrolled && same(row.fuxun, 0) && { text: '取消', ask: Ask.cancel },
      enrolled && { text: '改签', open: () => pages.open(SUPERVISIONS, { istype: 17, ids: row.id, type: row.type }) },
      offered && same(row.fuxun1, 0) && { text: '基础课', open: retrain(1) },
      offered && same(row.fuxun2, 0) && { text: '高阶课', open: retrain(2) },
      offered && same(row.sx, 1) && { text: '私信', open: chat },
    ],
    open: () => pages.open(SUPERVISION, { open_id: row.sid }),
  }
}

export function lookOf(row: ZoneRow, istype: number): RowLook {
  const { id: open_id, project_type } = row
  const course = { foot: { text: projectType(project_type) }, open: () => openForMembers(row, istype) }
  const inZone = () => pages.open(COURSE, { open_id, project_type, zone: 1, istype })
  const supervision: RowLook = { tall: true, lines: [openingText(row)], foot: { text: known`¥${row.price}`, tone: 'price' } }

  switch (istype) {
    case 0:
    case 1:
    case 2:
    case 3:
      return { ...course, price: 'discounted', buttons: [{ text: '立即购买' }], open: inZone }
    case 4:
      return { price: 'flash', open: inZone }
    case MEMBERS_ZONE:
      return { ...course, price: 'zone', label: '免费观看' }
    case 6: {
      const invite = () => pages.open('/pages/min/poster/Bargain-price/Bargain-price', { open_id })
      const joined = [undefined, '邀友砍价', '已获得'][Number(row.is_apply)]
      const button: RowButton = joined ? { text: joined, open: invite } : { text: '立即参与', ask: 'join' }
      return { ...course, price: 'zone', buttons: [button] }
    }
    case ZoneKind.groups:
      return { ...course, price: 'zone', label: '参与拼团' }
    case 8: {
      const gathering = same(row.status, 1)
      const open = () => pages.open(COURSE, { open_id: row.project_id, project_type, istype })
      return { foot: stateIn(GROUP_STATES, row), gathering, buttons: [gathering && { text: '取消', ask: Ask.cancel }], open }
    }
    case 12:
      return enrolment(row)
    case 13: {
      const open = () => pages.open('/pages/min/Du/userxu/userxu', { open_id })
      return {
        tall: true,
        lines: [Number(row.price) > 0 && `¥${row.price}`, openingText(row)],
        foot: stateIn(CLASS_STATES, row),
        label: '报课记录',
        open,
      }
    }
    case 15: {
      const label = same(row.status, 1) ? '已报课' : '立即报课'
      return { ...supervision, label, open: () => pages.open(SUPERVISION, { open_id }) }
    }
    // Neither asks for another payment.
    case 17:
      return { ...supervision, foot: FREE, buttons: [{ text: '立即改签' }] }
    case 18:
      return { ...supervision, foot: FREE, buttons: [{ text: '立即报课' }] }
    case 19: {
      const open = () => pages.open('/pages/min/Du/online_healing_camp/online_healing_camp', { open_id })
      return { tall: true, price: 'zone', buttons: [{ text: '查看详情' }], open }
    }
    default:
      return { ...course, buttons: [{ text: '立即购买' }] }
  }
}
