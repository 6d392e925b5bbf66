import { articleCategories, categoryArticles } from '@/features/content/articles/api'
import { same } from '@/platform/basics'
import { answer, paged } from '@server/frame'
import { examples } from '@server/routeList'
import { icon, poster } from '@server/samples/addresses'
import { ARTICLE_CLASSES, articles } from '@server/world/content/articles'
import { articleRow } from '@server/world/content/rows'

const ICONS = ['emoji-fill', 'heart-fill', 'baby-fill', 'briefcase-fill', 'moon-stars-fill', 'leaf-3-fill']

const SUB_CLASSES = [
  { id: 11, classId: 1, title: '缓解焦虑', articleIds: [1] },
  { id: 12, classId: 1, title: '走出低落', articleIds: [7, 26] },
  { id: 13, classId: 1, title: '走近咨询', articleIds: [13, 22] },
  { id: 51, classId: 5, title: '睡前安眠', articleIds: [6, 21] },
  { id: 52, classId: 5, title: '呼吸练习', articleIds: [12, 20] },
  { id: 53, classId: 5, title: '正念冥想', articleIds: [12, 29] },
  { id: 54, classId: 5, title: '身体扫描', articleIds: [6] },
  { id: 55, classId: 5, title: '自然之声', articleIds: [20, 29] },
  { id: 56, classId: 5, title: '户外漫步', articleIds: [18, 24] },
]

answer(articleCategories, () => {
  const data = ARTICLE_CLASSES.map((category, index) => ({
    ...category,
    thumb: icon(ICONS[index]!),
    class: SUB_CLASSES.filter(sub => sub.classId === category.id).map(({ id, title }) => ({ id, title, img: poster(id, title) })),
  }))
  return { count: data.length, data, list: data }
})

answer(categoryArticles, (fields, viewer) => {
  const { article_type, class_id, keywords } = fields
  const inSubClass = SUB_CLASSES.find(({ id }) => same(id, class_id))?.articleIds ?? []
  const found = articles()
    .filter(({ classId }) => !article_type || same(classId, article_type))
    .filter(({ id, subClassId }) => !class_id || inSubClass.includes(id) || same(subClassId, class_id))
    .filter(({ title, paragraphs }) => [title, ...paragraphs].some(text => text.includes(keywords.trim())))
  const rows = found.map(article => articleRow(article, viewer))
  return { data: paged(rows, fields) }
})

const relaxation = { query: { type: 5, title: '放松冥想' } }
examples({ '/pages/home/Fs-nav/Fs-nav': relaxation, '/pages/home/miravelList': relaxation })
