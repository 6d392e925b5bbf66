import { ReviewState, StoreType } from '@/features/stores/directory/api'
import { placeNames } from '@/features/kit/regions/places'
import { same } from '@/platform/basics'
import { cover } from '../../samples/addresses'
import type { Member } from '../account/members'
import { cities, placeIn } from '../kit/regions'
import { nextId, SEEDS_FROM, state } from '../state'

/** A hypnosis centre, a listening group or an offline store. */
export interface Store {
  id: number
  ownerId: number
  kind: number
  /** Only what has passed is seen by others, opened, closed and edited. */
  review: number
  /** Why it was refused. */
  refusal: string
  isOpen: boolean
  name: string
  code: string
  introduction: string
  picture: string
  /** The pictures that the detail page shows in turn. */
  pictures: string[]
  tags: string[]
  place: ReturnType<typeof placeIn>
  /** Within the region. */
  address: string
  phone: string
  /** HH:MM */
  opens: string
  closes: string
  /** Of a listening group, 1 to 3. */
  level: number
  peopleServed: number
  rating: number
}

type Seed = Pick<Store, 'id' | 'ownerId' | 'kind' | 'name' | 'place'> & Partial<Store>

/** What an application doesn't say has the value of a store that is new and waits for its review. */
export function newStore(own: Omit<Seed, 'id'> & { id?: number }): Store {
  const id = own.id ?? nextId()
  return {
    review: ReviewState.waiting,
    refusal: '',
    isOpen: true,
    code: `Q${1000 + id}`,
    introduction: '',
    picture: '',
    pictures: own.picture ? [own.picture] : [],
    tags: [],
    address: '',
    phone: '',
    opens: '09:00',
    closes: '21:00',
    level: own.kind === StoreType.listeningGroup ? 1 : 0,
    peopleServed: 0,
    rating: 0,
    ...own,
    id,
  }
}

const { hypnosisCentre: CENTRE, listeningGroup: GROUP, offline: OFFLINE } = StoreType
const PHONE = '4008001234'

/** Owner, kind, name, city, district, address, introduction. */
const FIRST_STORES: [number, number, string, string, string, string, string][] = [
  [3, CENTRE, '知远催眠中心', '北京', '东城区', '青禾路 18 号 3 层', '藏在胡同里的安静小院，提供催眠放松、睡眠改善和专业培训。'],
  [102, OFFLINE, '听松心理工作室', '上海', '徐汇区', '梧桐里 6 号', '由精神科医师与咨询师共同创办，专注情绪与睡眠。'],
  [103, OFFLINE, '小橡树家庭中心', '广州', '天河区', '榕荫街 27 号', '陪伴孩子，也陪伴父母。设有沙盘室和亲子活动区。'],
  [104, OFFLINE, '湖畔心语咨询中心', '杭州', '西湖区', '桂雨巷 9 号', '推窗见湖的咨询室，提供个人与伴侣咨询。'],
  [105, CENTRE, '慢时光催眠馆', '成都', '锦江区', '芙蓉巷 52 号', '一杯茶，一张躺椅，给自己一个小时。'],
  [106, OFFLINE, '海岸线心理', '深圳', '南山区', '望潮路 101 号', '为忙碌的上班族而设，工作日开放到晚上十点。'],
  [107, CENTRE, '拾心催眠中心', '南京', '玄武区', '银杏路 33 号', ''],
  [101, CENTRE, '若溪催眠工作室', '北京', '朝阳区', '清溪街 7 号', '小而温暖的工作室，擅长焦虑与压力的身心调节。'],
]

/** Owner, name, introduction. */
const GROUPS: [number, string, string][] = [
  [2, '静听小组', '我们轮流在线，白天和夜里都有人听你说。没有评判，也不急着给建议。'],
  [104, '星光陪伴小组', '陪青少年聊聊学校、朋友和睡不着的晚上。'],
  [108, '慢慢说倾听小组', '一次只说一件事，说到舒服为止。'],
  [109, '深夜不打烊', '晚上十点到凌晨两点，给还醒着的你。'],
  [110, '好好告别', '陪伴正在经历分离与失去的人。'],
  [111, '职场树洞', '加班、换工作、和同事处不来，都可以说。'],
  [112, '新手爸妈茶话会', '孩子睡了以后，来喝口茶。'],
  [113, '向光而行', '情绪低落的日子里，有人和你一起走。'],
  [114, '两个人的事', '关系里的委屈，先说给我们听。'],
  [115, '安心考试小组', '考前的紧张，说出来就小了一半。'],
  [116, '银杏倾听小组', '陪长辈聊天，也听子女的难处。'],
  [117, '自在呼吸', '从一次深呼吸开始，把心放下来。'],
]

const MORE_OFFLINE: [number, string, string, string, string][] = [
  [108, '拾光心理咨询室', '苏州', '姑苏区', '平江里 12 号'],
  [109, '松风心理', '武汉', '武昌区', '东亭街 45 号'],
  [110, '半亩方塘', '西安', '雁塔区', '翠华巷 8 号'],
  [111, '青苔心理工作室', '重庆', '渝中区', '白象街 21 号'],
  [112, '渡口咨询中心', '长沙', '岳麓区', '潇湘里 3 号'],
  [113, '暖屿心理', '厦门', '思明区', '鹭江道 66 号'],
  [114, '南风心理咨询室', '昆明', '五华区', '文林街 17 号'],
  [115, '四季心理', '青岛', '市南区', '海棠路 5 号'],
]

const TAGS = [
  ['催眠放松', '睡眠改善', '情绪压力', '专业培训'],
  ['个体咨询', '亲子关系', '婚姻家庭'],
  ['焦虑情绪', '职场压力', '人际关系', '自我成长'],
]

function seeds(): Seed[] {
  const first = FIRST_STORES.map(([ownerId, kind, name, city, district, address, introduction], index) => ({
    id: index + 1,
    ownerId,
    kind,
    name,
    place: placeIn(city, district),
    address,
    introduction,
    pictures: [0, 1, 2].map(turn => cover(index * 2 + 3 + turn * 5)),
    peopleServed: 3260 - index * 347,
  }))
  const groups = GROUPS.map(([ownerId, name, introduction], index) => ({
    id: SEEDS_FROM.stores + index,
    ownerId,
    kind: GROUP,
    name,
    introduction,
    place: placeIn('北京'),
    level: 1 + (index % 3),
    peopleServed: 1240 - index * 97,
  }))
  const offline = MORE_OFFLINE.map(([ownerId, name, city, district, address], index) => ({
    id: SEEDS_FROM.stores + 20 + index,
    ownerId,
    kind: OFFLINE,
    name,
    place: placeIn(city, district),
    address,
    introduction: '安静、整洁、守时。第一次来也不用紧张，先坐下喝杯水。',
    peopleServed: 420 - index * 31,
  }))
  return [...first, ...groups, ...offline]
}

/** The counsellor's groups that haven't passed. */
const PENDING_GROUPS: Partial<Store>[] = [
  { id: SEEDS_FROM.stores + 15, name: '周末倾听小组', introduction: '周末两天，全天在线。', review: ReviewState.waiting },
  {
    id: SEEDS_FROM.stores + 16,
    name: '解忧杂货小组',
    introduction: '什么都聊。',
    review: ReviewState.refused,
    refusal: '小组简介过于简单，请补充服务方向与成员资质后重新提交。',
  },
]

/** The anchor owns the first, a hypnosis centre; the counsellor a listening group in each state of review. */
export const stores = state(() => [
  ...seeds().map((seed, index) =>
    newStore({
      picture: cover(index, seed.kind === GROUP ? 'group' : 'store'),
      tags: TAGS[index % TAGS.length],
      phone: PHONE,
      review: ReviewState.passed,
      rating: (498 - ((index * 11) % 25)) / 100,
      ...seed,
    }),
  ),
  ...PENDING_GROUPS.map((group, index) =>
    newStore({ ownerId: 2, kind: GROUP, name: '', place: placeIn('北京'), picture: cover(index, 'group'), ...group }),
  ),
])

export const storeById = (id: unknown) => stores().find(store => same(store.id, id))

/** Those that others may see. */
export const publicStores = () => stores().filter(({ review }) => review === ReviewState.passed)

/** Nobody reads the money or the orders of a store, edits it or decides for it but its owner. */
export const storeOwnedBy = (member: Member, id: unknown) =>
  stores().find(store => same(store.id, id) && store.ownerId === member.id)

/** BD-09, somewhere in the store's city. */
export function positionOf({ id, place }: Store) {
  const { latitude = 0, longitude = 0 } = cities.find(city => city.id === place.city_id) ?? {}
  return { latitude: latitude + 0.006 + (id % 7) / 300, longitude: longitude + 0.0065 + (id % 5) / 300 }
}

export const fullAddress = ({ place, address }: Store) => placeNames(place).join('') + address
