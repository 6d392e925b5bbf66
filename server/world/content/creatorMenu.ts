import type { MenuEntry } from '@/features/counselling/counsellors/api'
import { InteractionMode } from '@/features/content/interactions/api'
import type { Route } from '@/platform/pageTable'
import { routeText } from '@/platform/routes'
import { icon } from '../../samples/addresses'

const entry = (menu_id: number, menu_name: string, picture: string, route: Route, query: object = {}) => ({
  menu_id,
  menu_name,
  menu_ico: icon(picture),
  menu_url: routeText(route, query),
})

const WORKS = '/pages/CreatorCenter/Mywork/Mywork'
const OFFERS = '/pages/CreatorCenter/MyConsultation/MyConsultation'
const INTERACTIONS = '/pages/min/yisuse/myactive'

const FOR_ALL = [
  entry(1, '文章', 'document-2', WORKS, { type: 1 }),
  entry(21, '我的评论', 'chat-3', INTERACTIONS, { type: InteractionMode.ownComments }),
  entry(22, '评论与回复', 'comment-2', INTERACTIONS, { type: InteractionMode.replies }),
  entry(23, '收到的赞', 'thumb-up-2', INTERACTIONS, { type: InteractionMode.likes }),
  entry(24, '被收藏', 'star', INTERACTIONS, { type: InteractionMode.favourites }),
  entry(25, '被转发', 'share-forward', INTERACTIONS, { type: InteractionMode.forwards }),
]
const FOR_COUNSELLORS = [
  entry(2, '作品', 'video', WORKS, { type: 2 }),
  entry(3, '案例', 'notebook', WORKS, { type: 3 }),
  entry(10, '动态', 'pencil-2', OFFERS, { type: 4 }),
  entry(5, '咨询', 'user-heart', OFFERS, { type: 1 }),
  entry(4, '课程', 'book-2', OFFERS, { type: 2 }),
  entry(6, '套餐', 'gift', OFFERS, { type: 3 }),
  entry(7, '解惑', 'bulb', OFFERS, { type: 5 }),
  entry(9, '全部发布', 'grid', '/pages/min/release/index'),
]

/** What the creator centre offers. */
export function creatorMenu(isCounsellor: boolean): MenuEntry[] {
  const [articles, ...interactions] = FOR_ALL.map(one => ({ ...one, is_open: 1 }))
  return [articles!, ...FOR_COUNSELLORS.map(one => ({ ...one, is_open: Number(isCounsellor) })), ...interactions]
}
