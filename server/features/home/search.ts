import { searchArticles, searchCourses } from '@/features/home/search/api'
import { answer, paged } from '@server/frame'
import { examples } from '@server/routeList'
import { articles } from '@server/world/articles'
import { courses } from '@server/world/courses'
import { mentions } from '@server/world/keywords'
import { memberById } from '@server/world/members'
import { articleRow } from '@server/features/content/articles'
import { courseRow } from '@server/features/courses/courses'

const nameOf = (memberId: number) => memberById(memberId)?.nickname ?? ''

answer(searchCourses, ({ keywords, page, num }, viewer) => {
  const found = courses().filter(one => mentions(keywords, one.title, one.summary, nameOf(one.teacherId), ...one.tags))
  const { data, count } = paged(found, { page, limit: num })
  return { response_data: { lists: data.map(course => courseRow(course, viewer)), count } }
})

answer(searchArticles, ({ keywords, page, num }, viewer) => {
  const found = articles().filter(one => mentions(keywords, one.title, nameOf(one.authorId), ...one.paragraphs))
  const { data, count } = paged(found, { page, limit: num })
  return { data: data.map(article => articleRow(article, viewer)), count }
})

examples({
  '/pages/home/search/searchResult': { query: { defaultKeyword: '焦虑', type: 0 } },
  '/pages/home/search/sea-it': { query: { parms: { is_type: 2, num: 10, keywords: '失眠' }, istype: 1 } },
  '/pages/home/zixun/index': { query: { open_name: '焦虑', open_type: 11 } },
  '/pages/home/home_item': { query: { type: 3 } },
})
