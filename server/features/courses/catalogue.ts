import { formatPrice } from '@/core/money'
import { classCourses } from '@/features/courses/cards/api'
import * as api from '@/features/courses/catalogue/api'
import { Offer } from '@/features/courses/coursePage/arrival'
import { same } from '@/platform/basics'
import { routeText } from '@/platform/routes'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { banner, cover } from '@server/samples/addresses'
import { ifOnShelf } from '@server/world/counselling/shelf'
import { COURSE_CATEGORIES, courseById, courses, newestCourses, Sample } from '@server/world/courses/courses'
import { coursesOnSale } from '@server/world/courses/offlineCourses'
import { courseRow } from '@server/world/courses/rows'
import { mentions } from '@server/world/keywords'
import { seen } from '@server/world/promotion/adverts'
import { courseLink } from './courses'

examples({
  '/pages/new_class/index': { visitors: true },
  '/pages/course/index': { visitors: true },
  '/pages/new_class/other/allClass': { query: { ids: 2 }, visitors: true },
  '/pages/new_class/other/allClass_new': { query: { ids: 1 }, visitors: true },
  '/pages/course/specialTopic/specialTopic': { visitors: true },
  '/pages/course/specialTopic/specialTopicDetail': { query: { id: 1 }, visitors: true },
})

const SELECTED = 3
const TOPIC = '/pages/course/specialTopic/specialTopicDetail'

answer(classCourses, ({ tuijian, project_type, keywords, page, limit }, viewer) => {
  const found = tuijian
    ? courses().slice(0, SELECTED)
    : newestCourses().filter(one => same(one.kind, project_type) && mentions(keywords, one.title, one.summary, ...one.tags))
  const { data, count } = paged(found, { page, limit })
  return { class: COURSE_CATEGORIES, data: seen(data.map(course => courseRow(course, viewer))), count }
})

forMembers(api.offlineCourseList, ({ keywords, ...paging }) => {
  const found = coursesOnSale().filter(course => mentions(keywords, course.title, course.organiser))
  return paged(
    found.map(({ id, title, picture, price }) => ({ id, title, thumb: picture, price: formatPrice(price) })),
    paging,
  )
})

answer(api.everyCourse, (paging, viewer) => {
  const { data, count } = paged(newestCourses(), paging)
  return { response_data: { lists: seen(data.map(course => courseRow(course, viewer))), count } }
})

answer(api.hotCourses, (_, viewer) => ({
  data: [...courses()]
    .sort((a, b) => b.sold - a.sold)
    .slice(0, SELECTED)
    .map(course => courseRow(course, viewer)),
}))

answer(api.courseBanners, () => ({
  data: [
    { banner_img: banner(2, '21 天情绪自愈课', '两人成团，一起照顾好情绪'), banner_url: courseLink(Sample.grouped) },
    { banner_img: banner(7, '今晚，睡个好觉', '一个专题，陪你把夜晚还给睡眠'), banner_url: routeText(TOPIC, { id: 1 }) },
    { banner_img: banner(4, '0 元学好课', '邀请两位好友，读懂青春期'), banner_url: courseLink(Sample.invited) },
  ].map((one, index) => ({ ...one, banner_id: index + 1 })),
}))

answer(api.courseAdverts, () => ({
  data: [
    { img: banner(5, '限时八折', '告别职场内耗'), url: courseLink(Sample.discounted, { zone: 1, istype: Offer.timeLimited }) },
    { img: banner(9, '会员专区', '催眠入门十二讲'), url: courseLink(Sample.plain, { istype: Offer.memberZone }) },
    { img: banner(3, '好友帮砍', '婚姻保鲜指南'), url: courseLink(14, { istype: Offer.bargain }) },
  ],
}))

const topics = () =>
  Object.entries({
    好眠与放松: [21, 3, 13, 8, 30, 37],
    照顾好情绪: [1, 7, 12, 22, 26, 31, 35],
    在关系里成长: [4, 9, 14, 18, 23, 27],
    陪孩子长大: [5, 10, 15, 19, 24],
    从容上班: [6, 11, 16, 25, 29],
  }).map(([title, ids], index) => {
    const list = ids.flatMap(id => ifOnShelf(courseById(id)) ?? [])
    const sale_num = list.reduce((sum, course) => sum + course.sold, 0)
    return { id: index + 1, title, thumb: cover(index * 3 + 7), num: list.length, sale_num, list }
  })

answer(api.topicList, paging =>
  paged(
    topics().map(({ list, ...topic }) => topic),
    paging,
  ),
)

answer(api.topicDetail, ({ id }, viewer) => {
  const topic = topics().find(one => same(one.id, id))
  return topic ? { data: { ...topic, list: topic.list.map(course => courseRow(course, viewer)) } } : refuse('专题不存在')
})
