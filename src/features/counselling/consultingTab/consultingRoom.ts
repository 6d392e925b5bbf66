import { reactive, ref } from 'vue'
import { listOf, quietly, saysLoggedOut, signInAgain, SILENT } from '@/core/answers'
import { keepCurrent } from '@/core/current'
import { useLoading } from '@/core/loading'
import { currentMember } from '@/core/session'
import { yellowVipList } from '@/features/assessments/evaluations/api'
import { articleFeed, type ArticleHead } from '@/features/content/articles/api'
import { ColumnType } from '@/features/kit/columns/api'
import { useColumns } from '@/features/kit/columns/columns'
import { myRooms } from '@/features/kit/roomEntry/api'
import { events } from '@/platform/events'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { hasOrdered } from './api'

const FIRST_FIVE = { page: 1, limit: 5 }

/** What the consulting tab shows beside the list of all counsellors. Each answer fills its own block. */
export function useConsultingRoom() {
  const rooms = useLoading(
    () => myRooms(FIRST_FIVE),
    answer => listOf(answer.data),
    { loggedOut: answer => signInAgain(answer, () => toast('您未登录')) },
  )
  const quickMatches = useLoading(
    () => yellowVipList(FIRST_FIVE),
    answer => listOf(answer.data),
    SILENT,
  )
  const articles = useLoading(
    () => articleFeed({ tuijian: 1, aaa: 1 }),
    answer => listOf(answer.data as ArticleHead[] | undefined),
    SILENT,
  )
  const selfHelp = useColumns(ColumnType.selfHelp)
  const quickSearch = useColumns(ColumnType.quickSearch)

  const isOrder = ref(false)
  async function checkOrders() {
    const answer = await quietly(hasOrdered())
    if (answer) isOrder.value = !!Number(answer.code) && !saysLoggedOut(answer)
  }

  /** The room block's form depends on two answers: it is drawn when both are there. */
  const known = ref(false)
  async function loadOwn() {
    await Promise.all([rooms.again(), checkOrders()])
    known.value = true
  }

  const loadRest = () => Promise.all([quickMatches, articles, selfHelp, quickSearch].map(block => block.again()))
  usePage().onLoad(loadRest)
  events.on('block_switched', loadRest)
  // A visitor is told only once that they aren't signed in.
  keepCurrent(async () => (!known.value || currentMember()) && loadOwn())
  const refresh = () => Promise.all([loadOwn(), loadRest()])

  return reactive({ known, rooms, isOrder, quickMatches, articles, selfHelp, quickSearch, refresh })
}

export type ConsultingRoom = ReturnType<typeof useConsultingRoom>
