import { shallowReactive } from 'vue'
import { isOk, listOf, succeeded } from '@/core/answers'
import { counsellorCheck } from '@/core/api'
import { evaluationList, type EvaluationRecord } from '@/features/assessments/evaluations/api'
import { waitingOrders } from '@/features/chat/noticeCounts/api'
import { refreshNoticeBadge } from '@/features/chat/noticeCounts/tabBadge'
import { articleFeed, type ArticleHead } from '@/features/content/articles/api'
import { classCourses, type CourseListItem, myOfflineCourses, type OfflineCourse } from '@/features/courses/cards/api'
import { type Banner, banners } from '@/features/home/banners/api'
import { useFirstScreen } from '@/features/home/miravel/feedTabs'
import { type Column, columnList, ColumnType } from '@/features/kit/columns/api'
import { type Activity, hotActivities } from '@/features/points/activities/api'
import { signedToday } from '@/features/points/dailySignIn/api'
import { same } from '@/platform/basics'
import { events } from '@/platform/events'
import { usePage } from '@/platform/pages'
import { siteConfig } from './api'

const BANNERS = 4
/** How long the sections below the activities and the member's courses wait for those two. */
const PATIENCE = 1500

async function recommendedArticles(tuijian: 1 | 2) {
  const answer = await articleFeed({ tuijian })
  return isOk(answer) ? listOf(answer.data?.data as ArticleHead[] | undefined) : []
}

/** What the home tab shows. Each answer fills its own section. */
export function useHomeContent() {
  const page = usePage()
  const screen = useFirstScreen()
  const home = shallowReactive({
    strip: [] as Column[],
    row: [] as Column[],
    /** Unknown until the answer: their place is held. */
    banners: undefined as Banner[] | undefined,
    activities: [] as Activity[],
    relaxation: [] as ArticleHead[],
    tests: [] as EvaluationRecord[],
    courses: [] as CourseListItem[],
    articles: [] as ArticleHead[],
    silence: false,
    /** The server has answered at all. */
    reached: false,
    /** Nothing more is expected between the banners and the icon row, so what follows won't be pushed down. */
    settled: false,
  })

  const own = shallowReactive({
    isCounsellor: false,
    signedToday: false,
    offlineCourses: [] as OfflineCourse[],
    newOrders: 0,
  })

  async function loadColumns(place: 'row' | 'strip') {
    home[place] = listOf((await columnList({ column_type: ColumnType[place] })).response_data)
    home.reached = true
    screen.hurry()
  }

  const loadIcons = () => [loadColumns('row'), loadColumns('strip')]
  const loadWorks = () => [
    classCourses({ tuijian: 1 }).then(answer => (home.courses = listOf(answer.data))),
    recommendedArticles(1).then(rows => (home.articles = rows)),
    recommendedArticles(2).then(rows => (home.relaxation = rows)),
  ]
  page.onLoad(() =>
    screen.waitFor(
      banners({ type: BANNERS }).then(answer => (home.banners = isOk(answer) ? listOf(answer.response_data?.lists) : [])),
      ...loadIcons(),
      evaluationList({ tuijian: 1 }).then(answer => (home.tests = listOf(answer.response_data?.lists))),
      ...loadWorks(),
      siteConfig().then(answer => (home.silence = same(answer.data?.silence, 1))),
    ),
  )

  events.on('block_switched', () => Promise.allSettled(loadWorks()))

  function loadOwn() {
    return [
      signedToday().then(
        ({ response_data: signed }) => (same(signed, 0) || same(signed, 1)) && (own.signedToday = same(signed, 1)),
      ),
      myOfflineCourses({ page: 1, limit: 3, status: 1 }).then(
        answer => isOk(answer) && (own.offlineCourses = listOf(answer.data)),
      ),
      waitingOrders().then(answer => isOk(answer) && (own.newOrders = Number(answer.count) || 0)),
      counsellorCheck().then(answer => (own.isCounsellor = isOk(answer))),
    ]
  }

  async function loadActivities() {
    const answer = await hotActivities()
    if (succeeded(answer, { loggedOut() {} })) home.activities = listOf(answer.response_data)
  }

  const settle = () => (home.settled = true)
  page.later(PATIENCE, settle)
  page.onShow(() => {
    const middle = [loadActivities(), ...loadOwn()]
    void Promise.allSettled(middle).then(settle)
    return screen.waitFor(...middle, refreshNoticeBadge())
  })
  page.onPullDown(() => Promise.all(loadIcons()))

  return { screen, home, own }
}
