import { searchArticles, searchCourses } from '@/features/home/search/api'
import { answer, paged } from '@server/frame'
import { examples } from '@server/routeList'
import { memberById } from '@server/world/account/members'
import { articles } from '@server/world/content/articles'
import { articleRow } from '@server/world/content/rows'
import { courses } from '@server/world/courses/courses'
import { courseRow } from '@server/world/courses/rows'
import { mentions } from '@server/world/keywords'
import { seen } from '@server/world/promotion/adverts'

const nameOf = (memberId: number) => memberById(memberId)?.nickname ?? ''

answer(searchCourses, ({ keywords, ...paging }, viewer) => {
  const found = courses().filter(one => mentions(keywords, one.title, one.summary, nameOf(one.teacherId), ...one.tags))
  const { data, count } = paged(found, paging)
  return { response_data: { lists: seen(data.map(course => courseRow(course, viewer))), count } }
})

answer(searchArticles, ({ keywords, ...paging }, viewer) => {
  const found = articles().filter(one => mentions(keywords, one.title, nameOf(one.authorId), ...one.paragraphs))
  const { data, count } = paged(found, paging)
  return { data: data.map(article => articleRow(article, viewer)), count }
})

examples({
  '/pages/home/search/searchResult': { query: { defaultKeyword: '焦虑', type: 0 } },
  '/pages/home/search/sea-it': { query: { parms: { is_type: 2, num: 10, keywords: '失眠' }, istype: 1 } },
  '/pages/home/zixun/index': { query: { open_name: '焦虑', open_type: 11 } },
  '/pages/home/home_item': { query: { type: 3 } },
})
