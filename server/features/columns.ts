import { type Column, columnList, ColumnType } from '@/features/columns/api'
import type { Route } from '@/platform/pageTable'
import { isTab, routeText } from '@/platform/routes'
import { answer } from '../frame'
import { banner, icon, pdf } from '../samples/addresses'
import { concernTitle } from '../world/counsellors'
import { state } from '../world/state'

const CATALOGUE = '/pages/home/zixun/index'

const column = (column_title: string, column_img: string, route: Route, query?: object): Column => ({
  column_title,
  column_img,
  column_url: routeText(route, query),
  column_introduce: Number(isTab(route)),
})

const concern = (id: number, picture: string) =>
  column(concernTitle(id), icon(picture), CATALOGUE, { open_name: concernTitle(id), open_type: id })

const tile = (n: number, title: string, text: string, route: Route, query?: object) =>
  column(title, banner(n, title, text), route, query)

export const columnsByType = state<Record<string, Column[]>>(() => ({
  [ColumnType.strip]: [
    column('找咨询师', icon('user-heart'), CATALOGUE, { open_name: '全部', open_type: 0 }),
    column('即时倾诉', icon('phone-call'), CATALOGUE, { open_name: '全部', open_type: 0, istype: 9 }),
    column('冥想专区', icon('moon-stars'), '/pages/home/MeditationZone/MeditationZone'),
    column('公益倾听', icon('ear'), '/pages/home/item_y'),
    column('按需查找', icon('compass'), '/pages/home/search/search-new'),
    column('催眠师', icon('sparkles'), '/pages/home/home_item', { type: 3 }),
    column('咨询师榜', icon('trophy'), '/pages/home/components/listeninggroup/listening', { istype: 5, ind: 0 }),
    column('中心热榜', icon('fire'), '/pages/home/components/hypnotic/hypnotic'),
    column('学历提升', icon('mortarboard'), '/pages/home/school_list'),
    column('好友生日', icon('cake'), '/pages/home/components/birthday/frendlist'),
    column('自助手册', icon('book-2'), '/pages/home/pdf', { url: pdf(1), title: '情绪自助手册' }),
    column('全部服务', icon('grid'), '/pages/home/more-mony/more'),
  ],
  [ColumnType.row]: [
    concern(11, 'cloud-windy'),
    concern(13, 'sleep'),
    concern(21, 'love'),
    concern(31, 'baby'),
    concern(41, 'briefcase'),
    concern(51, 'group-2'),
    concern(61, 'leaf'),
    { ...column('更多', icon('more-1'), CATALOGUE), column_url: `${CATALOGUE}?open_name=更多&open_type=0` },
  ],
  [ColumnType.categorySearch]: [
    tile(2, '冥想专区', '把心放慢一点', '/pages/home/MeditationZone/MeditationZone'),
    tile(3, '公益倾听', '有人愿意听你说', '/pages/home/item_y'),
    tile(4, '心理阅读', '每天懂自己一点', '/pages/home/index'),
    tile(5, '中心热榜', '身边的催眠中心', '/pages/home/components/hypnotic/hypnotic'),
  ],
}))

answer(columnList, ({ column_type }) => ({ response_data: columnsByType()[column_type] ?? [] }))
