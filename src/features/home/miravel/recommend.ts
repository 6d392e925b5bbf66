import { ref, watch } from 'vue'
import { isOk, listOf, quietly, SILENT } from '@/core/answers'
import { useLoading } from '@/core/loading'
import { usePaging } from '@/core/paging'
import { articleCategories, articleFeed } from '@/features/content/articles/api'
import { banners, tickerNotices } from '@/features/home/banners/api'
import { useFirstScreen } from './feedTabs'
import { same } from '@/platform/basics'
import { events } from '@/platform/events'
import { usePage } from '@/platform/pages'
import { getTokenStorage } from '@/platform/storage'
import { daysWithoutPost } from './api'

export function useRecommendations() {
  const page = usePage()
  const screen = useFirstScreen()
  const slides = useLoading(
    () => banners({ type: 1 }),
    answer => listOf(answer.response_data?.lists),
    SILENT,
  )
  const notices = useLoading(
    () => tickerNotices({ type: 1 }),
    answer => listOf(answer.response_data),
    SILENT,
  )
  const categories = useLoading(
    () => articleCategories({}),
    answer => listOf(answer.data),
    SILENT,
  )
  const feed = usePaging(paging => articleFeed({ ...paging, keywords: '', adverts: '' }), {
    rows: answer => answer.data?.data,
    byPages: true,
  })

  /** Set while the member is being reminded to publish. */
  const idleDays = ref<number>()
  async function remind() {
    const answer = await quietly(daysWithoutPost())
    if (!answer || !isOk(answer) || !same(answer.tig, 1)) return
    idleDays.value = Number(answer.day) || 0
    page.later(Math.max(1, Number(answer.sin) || 0) * 1000, () => (idleDays.value = undefined))
  }

  page.onLoad(() =>
    screen.waitFor(feed.again().then(screen.hurry), slides.again(), notices.again(), categories.again(), remind()),
  )
  events.on('block_switched', notices.again)
  // The rows tell whom the viewer follows. Under another login, their buttons would switch the wrong way.
  watch(getTokenStorage, feed.again)
  // What stands above the rows is asked for again with them, if a lost connection has left it empty.
  watch(
    () => feed.page,
    () => [slides, notices, categories].forEach(part => part.state === 'failed' && part.again()),
  )

  return { screen, slides, notices, categories, feed, idleDays }
}
