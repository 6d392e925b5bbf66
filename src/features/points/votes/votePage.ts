import { listOf } from '@/core/answers'
import { keepCurrent, stepOn } from '@/core/current'
import { useLoading } from '@/core/loading'
import { usePaging } from '@/core/paging'
import { oneAtATime } from '@/core/taps'
import { same } from '@/platform/basics'
import { events } from '@/platform/events'
import { toast } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { activityInfo, entryInfo, participate, ranking, type VoteActivity, VoteActivityKind, voterList } from './api'
import { MANAGEMENT } from './entries'

const MOST_VOTERS = 200

export const isMembersVote = ({ acttype }: VoteActivity) => same(acttype, VoteActivityKind.members)
export const isArticleVote = ({ acttype }: VoteActivity) => same(acttype, VoteActivityKind.articles)
export const isCourse = ({ acttype }: VoteActivity) => same(acttype, VoteActivityKind.course)
export const ownEntries = ({ applicants }: VoteActivity) => listOf(applicants || [])

/** An activity with its ranking, or with one of its entries and who voted for that. */
export function useVotePage() {
  const page = usePage<'/pages/vote/index-item'>()
  const { id = '', activity_details, my_vote } = page.query
  const ofEntry = !!(activity_details || my_vote)

  const vote = useLoading(
    () => (ofEntry ? entryInfo({ participant_id: id }) : activityInfo({ activity_id: id })),
    ({ response_data }) => response_data,
  )
  const ranked = usePaging(paging => ranking({ activity_id: id, ...paging }))
  const voters = useLoading(
    () => voterList({ participant_id: id, page: 1, limit: MOST_VOTERS }),
    ({ response_data }) => listOf(response_data?.data),
  )
  const load = () => Promise.all([vote.again(), ofEntry ? voters.again() : ranked.again()])
  keepCurrent(load)
  events.on('voted', () => void (page.isOnTop() && load()))

  const signUp = oneAtATime(async () => {
    const { activity_id } = vote.value!
    if (isArticleVote(vote.value!)) return pages.open('/pages/vote/article_radio', { activity_id })
    // Read again, the page has the new entry to share.
    if (!(await stepOn(load, participate({ activity_id })))) return
    void toast('报名成功')
    page.laterIfOnTop(800, () => pages.open(MANAGEMENT))
  })

  return { id, isOwn: !!activity_details, ofEntry, vote, ranked, voters, load, signUp }
}
