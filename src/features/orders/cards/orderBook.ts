import { shallowReactive } from 'vue'
import { isOk, listOf, quietly, SILENT } from '@/core/answers'
import type { Answer, Numeric, PageFields } from '@/core/endpoints'
import { refreshMember } from '@/core/memberRecord'
import { handleLogin } from '@/core/messaging'
import { useTabbedPaging } from '@/core/paging'
import { type GiftCourse, orderLists, type OrderRecord } from '@/features/orders/records/api'
import { ORDER_TYPES, type Side } from '@/features/orders/records/codes'
import { usePage } from '@/platform/pages'

const TABS = [
  { name: '全部', count: 'count_all', kind: undefined },
  { name: '咨询', count: 'count_subscribe', kind: 'counselling' },
  { name: '套餐', count: 'count_package', kind: 'package' },
  { name: '课程', count: 'count_order', kind: 'course' },
  { name: '连麦', count: 'count_disabuse', kind: 'linkMic' },
] as const
export const COURSE_TAB = TABS.findIndex(({ kind }) => kind === 'course')

type Rows = Answer<{ data: OrderRecord[]; response_data: { lists: OrderRecord[] }; count: Numeric }>

/** One side's orders, in a tab for all of them and one for each kind. Its page says when `tabs` load. */
export function useOrderBook(side: Side) {
  async function allKinds(paging: PageFields<'num'>) {
    const answer = await orderLists[side].all(paging)
    const counts = paging.page === 1 && isOk(answer) && answer.countinfo
    if (counts) tabs.names = TABS.map(({ name, count }) => `${name}(${counts[count] ?? 0})`)
    return answer
  }

  async function oneKind(kind: keyof typeof ORDER_TYPES, paging: PageFields<'num'>) {
    // The names count all kinds, whichever tab is open.
    if (paging.page === 1) void quietly(allKinds({ page: 1, num: 1 }))
    const answer = await orderLists[side].ofKind({ type: ORDER_TYPES[kind][side], ...paging })
    if (paging.page === 1 && isOk(answer) && kind === 'course') book.gifts = listOf(answer.response_data?.giveCourse)
    return answer
  }

  const tabs = useTabbedPaging(TABS, ({ kind }, page): Promise<Rows> => (kind ? oneKind(kind, page) : allKinds(page)), {
    num: 10,
    // The tab with the orders of all kinds opens first, also when it is empty, as the others are empty too.
    first: 0,
  })
  const book = shallowReactive({ side, tabs, gifts: [] as GiftCourse[] })
  // The cards lead straight into chats and rooms, for which messaging has to be logged in.
  usePage().onShow(async () => void handleLogin(await quietly(refreshMember(SILENT))))
  return book
}

export type OrderBook = ReturnType<typeof useOrderBook>
