import { formatTime } from '@/core/time'
import { ShelfState } from '@/features/counselling/offers/api'
import { DiscountKind, priceAt } from '@/features/counselling/publishing/discount'
import { comingDates, slotsFrom } from '@/features/counselling/slots/grid'
import { DANGER, LOSS } from '@/features/help/support/danger'
import { levelNumber } from '@/features/kit/people/levels'
import { same } from '@/platform/basics'
import { refreshScreensOf } from '../../messaging/pushes'
import { cover } from '../../samples/addresses'
import { isShown } from '../account/blocks'
import { whenGone } from '../account/departures'
import { type Member, memberById } from '../account/members'
import { isInProgramme } from '../courses/relatives'
import { cycle, daysAgo, state } from '../state'
import { classIdOf, COUNSELLOR_IDS } from '../account/townsfolk'
import { isOnShelf, type Shelved } from './shelf'

export interface Category {
  id: number
  title: string
}

const group = (id: number, title: string, concerns: string[]) => ({
  id,
  title,
  concerns: concerns.map((title, index): Category => ({ id: id * 10 + index + 1, title })),
})

/** The classes of service (`class_id`) and their concerns (`c_class_id`). */
export const SERVICE_CLASSES = [
  group(1, '情绪压力', ['焦虑', '抑郁', '失眠', '情绪管理', '压力疏导', '孤独']),
  group(2, '恋爱婚姻', ['亲密关系', '失恋', '婚姻经营', '夫妻沟通', '信任危机', '婆媳关系']),
  group(3, '亲子教育', ['亲子沟通', '青春期', '厌学', '考前焦虑', '手机依赖', '产后情绪']),
  group(4, '职场发展', ['职业倦怠', '职业规划', '职场人际', '拖延', '工作压力', '转行']),
  group(5, '人际关系', ['社交恐惧', '讨好型', '边界感', '沟通表达', '友情', '宿舍关系']),
  group(6, '个人成长', ['自我探索', '自卑', '原生家庭', '人生意义', '哀伤陪伴', '公益倾听']),
]
export const CONCERNS = SERVICE_CLASSES.flatMap(({ concerns }) => concerns)
/** A whole class may stand where a concern does: the two share no id. */
export const concernTitle = (id: number) => [...CONCERNS, ...SERVICE_CLASSES].find(one => one.id === id)?.title ?? ''
export const classOfConcern = (id: number) => (id < 10 ? id : Math.floor(id / 10))
/** The concern under which the free consultations stand. */
export const FREE_CONCERN = 66

/** The concerns behind everyday words that people search for. For each of them free listeners are found too. */
const IN_OTHER_WORDS: [concernId: number, said: RegExp][] = [
  [11, /心慌|害怕|紧张|担心|喘不过气|静不下来/],
  [12, /想哭|哭|难过|难受|伤心|绝望|低落|没意思|活着/],
  [12, DANGER],
  [13, /睡不|失眠|早醒|噩梦|熬夜/],
  [14, /崩溃|发火|生气|愤怒|控制不住/],
  [15, /压力|撑不住|撑不下去|受不了|好累|太累/],
  [16, /孤单|寂寞|没人|一个人/],
  [22, /分手|前任|被甩/],
  [65, /离开了我/],
  [65, LOSS],
]
export function concernsSaidIn(keywords: string) {
  const told = IN_OTHER_WORDS.flatMap(([id, said]) => (said.test(keywords) ? [id] : []))
  return told.length ? [...told, FREE_CONCERN] : []
}

export const PACKAGE_CLASSES: Category[] = SERVICE_CLASSES.map(({ id, title }) => ({ id, title }))

/** The counsellor's name, picture, sex, home, qualifications and motto are those of the member with the same id. */
export interface Counsellor extends Shelved {
  id: number
  /** 1 to 24 */
  grade: number
  classId: number
  concernIds: number[]
  introduction: string
  years: number
  peopleHelped: number
  hoursServed: number
  yellowV: boolean
  bigV: boolean
  givesCoupons: boolean
}

export interface Discount {
  kind: number
  /** What is left to pay: an amount in fen, or percent. */
  scale: number
  /** Its first and last day, YYYY-MM-DD; empty where it has no term. */
  from: string
  until: string
}
export const NO_DISCOUNT: Discount = { kind: DiscountKind.none, scale: 0, from: '', until: '' }

export interface Offer extends Shelved {
  id: number
  counsellorId: number
  title: string
  summary: string
  picture: string
  classId: number
  /** The list price in fen, of one session of a service or of a whole package; 0 is free. */
  price: number
  discount: Discount
  /** Of one session. */
  minutes: number
  sold: number
  /** Unix seconds. */
  published: number
}

export const Mode = { atOnce: 1, booked: 2, inPerson: 3 } as const

export interface Service extends Offer {
  concernIds: number[]
  mode: number
  /** Where an in-person service is held. */
  studio?: { mobile: string; province: string; city: string; cityId: number; area: string; address: string }
  /** The dated slots that it was published with, beside its counsellor's weekly times. */
  ownTimes: { day: string; time: string[] }[]
  /** In fen, through a link that its counsellor has shared. */
  sharePrice?: number
}
export interface Package extends Offer {
  sessions: number
}
export type ReadingOffer = Pick<Offer, 'id' | 'counsellorId' | 'title' | 'price' | 'published' | 'shelf'>

const APPROACHES = ['认知行为', '人本主义', '家庭系统', '正念', '叙事', '心理动力学', '焦点解决']

/** A list that all of them share has changed: needs to be claimed, orders to be grabbed. */
export const refreshHalls = () => counsellors().forEach(({ id }) => refreshScreensOf(id))

/** With those who have deleted their account. */
export const allCounsellors = state(() =>
  COUNSELLOR_IDS.map((id, index): Counsellor => {
    const grade = 24 - ((index * 7 + 3) % 24)
    const { id: classId, concerns } = SERVICE_CLASSES[classIdOf(id) - 1]!
    const own = [0, 1, 3].map(step => cycle(concerns.slice(0, 5), index + step))
    const years = 3 + Math.floor(grade * 0.7)
    return {
      id,
      grade,
      classId,
      concernIds: own.map(concern => concern.id),
      introduction: `从业 ${years} 年，以${cycle(APPROACHES, index)}取向为主，长期接受督导。擅长${own.map(concern => concern.title).join('、')}等议题。你可以按自己的节奏来，我们一起把事情慢慢理清。`,
      years,
      peopleHelped: grade * 52 + ((index * 37) % 90),
      hoursServed: grade * 130 + ((index * 211) % 700),
      yellowV: index % 5 === 0,
      bigV: grade > 18,
      givesCoupons: index % 5 !== 4,
    }
  }),
)

/** Who can be found. */
export const counsellors = () => allCounsellors().filter(one => isOnShelf(one) && isShown(one.id))

/** Those whom every start begins with, and for whom services and times are seeded. */
export const firstCounsellors = () => allCounsellors().filter(({ id }) => COUNSELLOR_IDS.includes(id))

/** Makes a member whose first certification has passed a counsellor of the first grade. */
export function admitCounsellor(id: number, own: Pick<Counsellor, 'introduction' | 'concernIds'>) {
  if (counsellorById(id)) return
  allCounsellors().push({
    ...own,
    id,
    grade: 1,
    classId: classOfConcern(own.concernIds[0] ?? FREE_CONCERN),
    years: 0,
    peopleHelped: 0,
    hoursServed: 0,
    yellowV: false,
    bigV: false,
    givesCoupons: false,
  })
}

/** Adds a consultation to a counsellor's record. An hour that was begun counts in full. */
export function countService(counsellorId: number, seconds: number) {
  const counsellor = counsellorById(counsellorId)
  if (!counsellor) return
  counsellor.peopleHelped++
  counsellor.hoursServed += Math.ceil(seconds / 3600)
}

export const counsellorById = (id: unknown) => allCounsellors().find(counsellor => same(counsellor.id, id))
export const memberOf = ({ id }: Counsellor) => memberById(id)!

/** For each class of service, in the order of its concerns. */
const SERVICE_TITLES = [
  ['和焦虑好好相处', '陪你走出情绪低谷', '找回一夜好眠', '读懂情绪，不再内耗', '给紧绷的自己松松绑'],
  ['在亲密关系里安心做自己', '失恋后的自我修复', '让婚姻重新有温度', '把争吵变成对话', '重建两个人的信任'],
  ['听懂孩子没说出口的话', '陪孩子走过青春期', '孩子不想上学怎么办', '考前减压与状态调整', '放下手机的家庭约定'],
  ['走出职业倦怠', '找到适合自己的方向', '职场关系不再心累', '告别拖延，轻装开始', '高压工作下的自我照顾'],
  ['在人群中自在一点', '不再委屈自己讨好别人', '学会温和地说不', '把心里话说清楚', '修复一段重要的友情'],
  ['认识真实的自己', '慢慢长出自信', '与原生家庭和解', '在迷茫中寻找意义', '陪你好好告别'],
]
const PACKAGE_TITLES = ['情绪减压', '亲密关系修复', '亲子沟通', '职场充电', '人际自信', '自我成长']
const PRICES = [9900, 15_000, 19_900, 26_000, 30_000, 39_900, 60_000, 88_000]

const STREETS = ['青禾路 18 号 3 层', '梧桐里 6 号 201 室', '榕荫街 27 号', '桂雨巷 9 号小院']

function studioOf(counsellorId: number): Service['studio'] {
  const { province_name: province, city_name: city, city_id: cityId, area_name: area } = memberById(counsellorId)!
  return { mobile: String(13_907_310_600 + counsellorId), province, city, cityId, area, address: cycle(STREETS, counsellorId) }
}

const seededDiscounts = (price: number): Discount[] => [
  { ...NO_DISCOUNT, kind: DiscountKind.rate, scale: 80 },
  { kind: DiscountKind.amount, scale: price - 3000, from: formatTime(daysAgo(3)), until: formatTime(daysAgo(-30)) },
  { ...NO_DISCOUNT, kind: DiscountKind.rate, scale: 65 },
]

type SeededService = Omit<Service, 'id' | 'picture' | 'ownTimes' | 'published'>

/** An hour with the README's counsellor that its client's coins can pay. */
const FIRST_TALK: SeededService = {
  counsellorId: 2,
  title: '初次咨询 · 先聊一小时',
  summary: '第一次来，不用准备什么。我们先认识彼此，再一起看看从哪里开始。',
  classId: 1,
  concernIds: [15],
  mode: Mode.booked,
  price: 9900,
  discount: NO_DISCOUNT,
  minutes: 60,
  sold: 86,
}

/** For the grids that count in quarters of an hour: weekly times are whole hours. */
const quarterHours = () => comingDates().map(day => ({ day, time: slotsFrom(18, 1, 15) }))

/**
 * Three for each counsellor, one of each mode, with ids from 1001; every fourth counsellor also listens for free.
 * Here stands also what is off the shelf, as in `allPackages` and `allCourses`: seeds and whatever names an offer by its id need it.
 */
export const allServices = state(() =>
  firstCounsellors()
    .flatMap(({ id, classId, concernIds, grade, peopleHelped }, index): SeededService[] => {
      const priceOf = (place: number) => PRICES[levelNumber(grade) - 1]! * (place === 2 ? 2 : 1) + (place === 1 ? 5000 : 0)
      const paid = concernIds.map((concernId, place) => ({
        counsellorId: id,
        title: SERVICE_TITLES[classId - 1]![(concernId % 10) - 1]!,
        summary: `围绕${concernTitle(concernId)}的一对一咨询。我们先聊聊你的近况，再一起找到可以着手的一小步。谈话内容严格保密。`,
        classId,
        concernIds: place === 1 ? [concernId, concernIds[0]!] : [concernId],
        mode: place + 1,
        studio: place === 2 ? studioOf(id) : undefined,
        price: priceOf(place),
        discount:
          index > 1 && place === index % 3 && place < 2 ? cycle(seededDiscounts(priceOf(place)), index >> 1) : NO_DISCOUNT,
        minutes: place ? 60 : 35,
        sold: Math.floor(peopleHelped / (place + 2)),
      }))
      const free = {
        counsellorId: id,
        title: '公益倾听 15 分钟',
        summary: '不知道从何说起也没关系，先来聊一会儿。',
        classId: 6,
        concernIds: [FREE_CONCERN],
        mode: Mode.atOnce,
        price: 0,
        discount: NO_DISCOUNT,
        minutes: 15,
        sold: 40 + index * 3,
      }
      return index % 4 ? paid : [...paid, free]
    })
    .concat(FIRST_TALK)
    .map((service, index): Service => {
      const ownTimes = service.mode === Mode.inPerson ? quarterHours() : []
      return {
        ...service,
        id: 1001 + index,
        picture: cover(index, 'service', service.title),
        ownTimes,
        published: daysAgo(20 + index * 1.3),
      }
    }),
)

/** One for each of the first two dozen counsellors, with ids from 2001. */
export const allPackages = state(() =>
  firstCounsellors()
    .slice(0, 24)
    .map(({ id, classId, grade }, index): Package => {
      const sessions = cycle([4, 6, 8, 3, 10], index)
      return {
        id: 2001 + index,
        counsellorId: id,
        title: `${PACKAGE_TITLES[classId - 1]} · ${sessions} 次陪伴计划`,
        summary: '每周一次，由同一位咨询师持续陪伴，每次咨询后附一个小练习。',
        picture: cover(index + 5, 'service', PACKAGE_TITLES[classId - 1]),
        classId,
        price: Math.round((PRICES[levelNumber(grade) - 1]! * sessions * 0.85) / 1000) * 1000,
        discount: index % 3 === 2 ? { ...NO_DISCOUNT, kind: DiscountKind.rate, scale: 90 } : NO_DISCOUNT,
        minutes: 60,
        sessions,
        sold: 12 + ((index * 29) % 160),
        published: daysAgo(12 + index * 2.1),
      }
    }),
)

/** A reading, sold by the minute in a live link; its price is in fen. Ids from 3001. */
export const readingOffers = state(() =>
  [2, 3].map((counsellorId, index): ReadingOffer => ({
    id: 3001 + index,
    counsellorId,
    title: '连麦解惑',
    price: 300,
    published: daysAgo(9),
  })),
)

/** Takes a counsellor who deletes their account off the shelf, with all their offers. */
whenGone(({ id }) => {
  const offers = [...allServices(), ...allPackages(), ...readingOffers()].filter(({ counsellorId }) => counsellorId === id)
  for (const one of [...allCounsellors().filter(one => one.id === id), ...offers]) one.shelf = ShelfState.deleted
})

/** What can be found and bought. */
export const services = () => allServices().filter(isOnShelf)
export const packages = () => allPackages().filter(isOnShelf)

export const serviceById = (id: unknown) => allServices().find(service => same(service.id, id))
export const packageById = (id: unknown) => allPackages().find(offer => same(offer.id, id))
export const servicesOf = (counsellorId: number) => services().filter(service => service.counsellorId === counsellorId)
export const packagesOf = (counsellorId: number) => packages().filter(offer => offer.counsellorId === counsellorId)

/** `hover_type`: 1 is sold by the hour, 2 in short units. */
export const hoverTypeOf = ({ minutes }: Offer) => (minutes === 60 ? 1 : 2)
/** `hover_txt` */
export const unitText = ({ minutes }: { minutes: number }) => (minutes === 60 ? '1小时' : `${minutes}分钟`)
/** `type`: 1 online, 2 in person */
export const serviceTypeOf = ({ mode }: Service) => (mode === Mode.inPerson ? 2 : 1)
/** `advisory_type`: 1 at once, 2 by appointment */
export const advisoryTypeOf = ({ mode }: Service) => (mode === Mode.atOnce ? 1 : 2)

/** Its discount holds today, which puts it into the discount zone. */
export function isDiscounted({ discount: { kind, from, until } }: Offer) {
  const today = formatTime(daysAgo(0))
  return kind !== DiscountKind.none && from <= today && (!until || today <= until)
}

/** What one session, or the package, costs today: a discount holds for whoever buys, wherever they have found the offer. */
export function priceToday(offer: Offer) {
  const { price, discount } = offer
  return isDiscounted(offer) ? priceAt(price, discount) : price
}

const MOST_FOR_RELATIVES = 20_000

/** What the school's own counsellors offer online is what the relatives' programme lists. */
export const isForRelatives = (offer: Service | Package) =>
  'mode' in offer && offer.mode !== Mode.inPerson && !!memberById(offer.counsellorId)?.is_belvaneren

type Origin = Partial<Record<'caper_id' | 'is_share', unknown>>

/** What one session, or the package, costs this buyer. The fields ask for a price; whether it applies is decided here. */
export function unitPrice(offer: Service | Package, { caper_id, is_share }: Origin, buyer?: Member) {
  if (same(is_share, 1) && 'sharePrice' in offer && offer.sharePrice) return offer.sharePrice
  const price = priceToday(offer)
  return same(caper_id, 2) && isForRelatives(offer) && isInProgramme(buyer) ? Math.min(price, MOST_FOR_RELATIVES) : price
}
