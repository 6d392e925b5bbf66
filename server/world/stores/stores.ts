import { same } from '@/platform/basics'
import { cover } from '../../samples/addresses'
import { daysAgo, state } from '../state'
import { COUNSELLOR_IDS } from '../account/townsfolk'

/** A practice with an address. Its city is its owner's. */
export interface Store {
  id: number
  ownerId: number
  name: string
  code: string
  introduction: string
  picture: string
  address: string
  hypnosisCentre: boolean
  peopleServed: number
  rating: number
}

/** Owner, name, address, introduction. */
const STORES: [number, string, string, string][] = [
  [3, '知远催眠中心', '北京市东城区青禾路 18 号 3 层', '藏在胡同里的安静小院，提供催眠放松、睡眠改善和专业培训。'],
  [102, '听松心理工作室', '上海市徐汇区梧桐里 6 号', '由精神科医师与咨询师共同创办，专注情绪与睡眠。'],
  [103, '小橡树家庭中心', '广州市天河区榕荫街 27 号', '陪伴孩子，也陪伴父母。设有沙盘室和亲子活动区。'],
  [104, '湖畔心语咨询中心', '杭州市西湖区桂雨巷 9 号', '推窗见湖的咨询室，提供个人与伴侣咨询。'],
  [105, '慢时光催眠馆', '成都市锦江区芙蓉巷 52 号', '一杯茶，一张躺椅，给自己一个小时。'],
  [106, '海岸线心理', '深圳市南山区望潮路 101 号', '为忙碌的上班族而设，工作日开放到晚上十点。'],
  [107, '拾心催眠中心', '南京市玄武区银杏路 33 号', ''],
  [101, '若溪催眠工作室', '北京市朝阳区清溪街 7 号', '小而温暖的工作室，擅长焦虑与压力的身心调节。'],
]

/** Ids 1 to 8; member 3 owns the first. */
export const stores = state(() =>
  STORES.map(([ownerId, name, address, introduction], index): Store => ({
    id: index + 1,
    ownerId,
    name,
    code: `Q${1001 + index}`,
    introduction,
    picture: cover(index * 2 + 3),
    address,
    hypnosisCentre: name.includes('催眠'),
    peopleServed: 3260 - index * 347,
    rating: (498 - ((index * 11) % 25)) / 100,
  })),
)

export const storeById = (id: unknown) => stores().find(store => same(store.id, id))

/** A member's own little shop of services and courses, known by its owner's id. */
export const shops = state(() => [
  { ownerId: 2, name: '静宜的解忧小店' },
  { ownerId: 3, name: '知远好眠铺' },
  { ownerId: 101, name: '溪边书屋' },
  { ownerId: 103, name: '好好说话小铺' },
  { ownerId: 105, name: '安然杂货铺' },
  { ownerId: 109, name: '松弛感研究所' },
])

export const shopOf = (ownerId: unknown) => shops().find(shop => same(shop.ownerId, ownerId))

/** A counsellor's application to work under a store. */
export interface Affiliation {
  id: number
  storeId: number
  counsellorId: number
  /** 1 open, 2 approved, 3 refused */
  status: number
  /** Unix seconds; the term is a year from `decided`, which is 0 while the application is open. */
  applied: number
  decided: number
}

/** Store 1 has three open applications and three counsellors; the others share the later counsellors. */
export const affiliations = state(() =>
  COUNSELLOR_IDS.slice(9, 36).map((counsellorId, index): Affiliation => {
    const open = index < 3
    return {
      id: index + 1,
      storeId: index < 6 ? 1 : 2 + (index % 6),
      counsellorId,
      status: open ? 1 : 2,
      applied: daysAgo(1 + index * 9),
      decided: open ? 0 : daysAgo(index * 9),
    }
  }),
)
