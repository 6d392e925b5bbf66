import { computed, nextTick, reactive, ref, watch } from 'vue'
import { isOk, listOf, quietly, SILENT } from '@/core/answers'
import { backstageNotice } from '@/core/api'
import { keepCurrent } from '@/core/current'
import { useLoading } from '@/core/loading'
import { usePaging } from '@/core/paging'
import { currentMember } from '@/core/session'
import { pause } from '@/core/time'
import { birthdayDiscount } from '@/features/account/friends/api'
import { readCart } from '@/features/courses/cards/cart'
import { courseComments } from '@/features/courses/comments/api'
import { useCoursePlayback } from '@/features/courses/playback/playback'
import { useGroups } from '@/features/courses/purchase/groups'
import { shareLink } from '@/features/kit/sharing/links'
import { same } from '@/platform/basics'
import { usePage } from '@/platform/pages'
import { hasToken } from '@/platform/storage'
import { type CourseDetail, courseDetail, recommendedCourses } from './api'
import { arrivalOf, Offer } from './arrival'

export const Tab = { introduction: 0, chapters: 1, comments: 2 } as const

/** The server hears of a member who has had a course open for this long, even if they have moved on. */
const INTERESTED_AFTER = 120_000
/** Milliseconds that the course waits for the groups and the birthday gift, which would push its tabs down later. */
const GRACE = 200

/** What the course page loads. Playing, buying, groups and comments each see to the rest. */
export function useCoursePage(player: Parameters<typeof useCoursePlayback>[2]) {
  const page = usePage()
  const arrival = arrivalOf(page.query)
  const { project_id, project_type, istype, origin } = arrival
  page.invitesTo({ project_id })
  const tab = ref<number>(Tab.introduction)
  const birthdayGift = ref(false)

  const asOffered = (course: CourseDetail): CourseDetail => ({
    ...course,
    project_type: project_type ?? course.project_type,
    price: same(origin.zone, 1) ? course.price_now : course.price,
  })
  /** The advert that led here. Its teacher pays for each click, so only the first request names it. */
  let { tuiguang } = origin
  async function askForCourse() {
    const answer = await courseDetail({ project_id, type: arrival.shared ? 2 : 1, istype, tuiguang })
    tuiguang = 0
    await Promise.race([offers, pause(GRACE)])
    return answer
  }
  const detail = useLoading(askForCourse, ({ response_data: course }) => (course?.id ? asOffered(course) : undefined))
  const playback = useCoursePlayback(project_id, () => detail.value, player)
  const groups = useGroups(project_id, arrival.group_id)
  const comments = usePaging(() => courseComments({ project_id }), { whole: true, ...SILENT })
  const recommended = useLoading(
    () => recommendedCourses({ project_id, project_type }),
    answer => listOf(answer.response_data?.lists),
    SILENT,
  )

  /** Which chapters come with their media depends on who asks, and on what they own. */
  const reload = () => Promise.all([detail.again(), playback.chapters.again()])

  async function askForBirthdays() {
    const answer = await quietly(birthdayDiscount())
    birthdayGift.value = !!answer && isOk(answer) && same(answer.data?.is_birthday_friend, 1)
  }

  /** Reads course and groups again: a gift or a full group may have made the course the member's, a refund taken it back. */
  async function catchUp() {
    if (!detail.value) return
    const { owned } = playback
    await Promise.all([detail.again(), groups.load()])
    if (playback.owned !== owned) await playback.chapters.again()
  }

  const offers = Promise.all([groups.load(), askForBirthdays()])
  page.onLoad(() => Promise.all([reload(), recommended.again()]))
  keepCurrent(() => Promise.all([readCart(), comments.again(), catchUp()]))
  if (hasToken()) void pause(INTERESTED_AFTER).then(() => quietly(backstageNotice()))

  watch(hasToken, signedIn => signedIn && askForBirthdays())
  watch(
    () => playback.owned,
    owned => owned && (tab.value = Tab.chapters),
  )

  async function showTabs() {
    await nextTick()
    page.scrollTo('.tabs-start')
  }

  /** Who counts as the sharer of this page's links: the member, or for a visitor whoever shared the page with them. */
  const sharer = computed(() => currentMember()?.id ?? (origin.from_id || ''))

  function shareData() {
    const { content, title, member, cover_thumb, project_type } = detail.value ?? {}
    if (groups.open[0]) groups.choose(groups.open[0].id)
    const { zone, small_shop_id } = origin
    const from = { open_type: 2, from_member_id: sharer.value, t_r: Math.random(), zone, small_shop_id, istype }
    const href = shareLink(page.route, { open_id: project_id, project_type, ...from, group_id: groups.id })
    return { title: content, label: `【${member?.name ?? ''}】${title ?? ''}`, img_src: cover_thumb, href }
  }

  const showsGroups = same(origin.zone, 0) && istype !== Offer.bargain
  const groupOffer = computed(() => {
    const offer = detail.value?.groups
    return showsGroups && !playback.owned && same(offer?.is, 1) ? offer : undefined
  })
  const openGroups = computed(() => (showsGroups ? groups.open : []))
  /** The group to which the link has invited, as long as the member can join it. */
  const invitedTo = computed(() =>
    same(groupOffer.value?.have, 0) ? openGroups.value.find(({ id }) => same(id, arrival.group_id)) : undefined,
  )

  const view = reactive({ tab, birthdayGift, sharer, groupOffer, openGroups, invitedTo })
  return { arrival, detail, playback, groups, comments, recommended, view, reload, showTabs, shareData }
}
