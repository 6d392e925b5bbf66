import type { UserInfo } from '@/core/member'
import { same } from '@/platform/basics'
import { md5 } from '@/platform/md5'
import { settings } from '@/platform/settings'
import { townsfolk } from './townsfolk'
import { state } from '../state'

export const SMS_CODE = '888888'
export const PASSWORD = 'quarni123'
export const PIN = '123456'

/** What only the server knows of a member. */
interface Secrets {
  passwordDigest: string
  /** Empty: no PIN is set. */
  pinDigest: string
  /** What the real-name gate finds. */
  gate: 'verified' | 'face check due' | 'no identity' | 'refused'
  /** The first-login guide is done. */
  guided: boolean
  /** When they have registered, in Unix seconds; 0 for the seeded members. */
  since: number
  /** Quarni coins, in fen. */
  coins: number
  /** Raising it ends every login of the member. */
  logins: number
  /** They have deleted their account. Their orders and comments still find the empty record by its id. */
  gone: boolean
}

export type Member = Required<Omit<UserInfo, 'level' | 'pay_password' | 'currency' | `${'on' | 'off'}_subscribe_price`>> & Secrets

export function newMember(id: number, nickname: string, own: Partial<Member> = {}): Member {
  return {
    id,
    nickname,
    head_img: `/sample/face/${id}.svg`,
    sex: 0,
    sign: '',
    birthday: '',
    height: '',
    mobile: String(13800000000 + id),
    phonecode: '86',
    province_id: 0,
    province_name: '',
    city_id: 0,
    city_name: '',
    area_id: 0,
    area_name: '',
    name: '',
    cardid: '',
    type: 1,
    tag_arr: [],
    verify_types: [],
    is_sale: 0,
    is_open_now: 0,
    is_belvaneren: 0,
    amount: 0,
    integral: 0,
    wx_openid: '',
    wx_name: '',
    alipay_account: '',
    xcx_qrcode: '',
    weixin_zhifu: '',
    zhifubao_zhifu: '',
    passwordDigest: md5(PASSWORD),
    pinDigest: md5(PIN),
    gate: 'verified',
    guided: true,
    since: 0,
    coins: 0,
    logins: 0,
    gone: false,
    ...own,
  }
}

const inBeijing = { province_id: 1, province_name: '北京', city_id: 2, city_name: '北京市', area_id: 3, area_name: '东城区' }
/** `check` is the card number's last character. */
const identity = (name: string, born: string, check: string) => ({
  name,
  birthday: born,
  cardid: `110101${born.replaceAll('-', '')}002${check}`,
})

/** The seven members whom one signs in as, 13800000001 to 13800000007, and the people they meet. */
export const members = state<Member[]>(() => [
  newMember(1, '林晓', {
    ...inBeijing,
    ...identity('林晓', '1994-05-18', '9'),
    sex: 2,
    sign: '慢慢来，比较快。',
    coins: 50_000,
    amount: 8000,
    integral: 320,
  }),
  newMember(2, '苏静宜', {
    ...inBeijing,
    ...identity('苏静宜', '1985-09-02', '5'),
    sex: 2,
    sign: '陪你把心里的话慢慢说完。',
    xcx_qrcode: '/local/contact-code.svg',
    is_sale: 1,
    is_open_now: 1,
    verify_types: [1, 3],
    coins: 12_000,
    amount: 268_000,
  }),
  newMember(3, '陈知远', {
    ...inBeijing,
    ...identity('陈知远', '1979-12-11', '6'),
    sex: 1,
    sign: '催眠讲师，每周三晚直播。',
    xcx_qrcode: '/local/contact-code.svg',
    weixin_zhifu: '/local/weixin-code.svg',
    zhifubao_zhifu: '/local/alipay-code.svg',
    is_sale: 1,
    is_belvaneren: 1,
    verify_types: [1, 2, 3, 4],
    coins: 86_000,
    amount: 1_520_000,
  }),
  newMember(4, '新朋友', { ...identity('许诺', '2001-07-23', 'X'), guided: false, pinDigest: '' }),
  newMember(5, '何一帆', { ...inBeijing, ...identity('何一帆', '1990-02-14', '2'), sex: 1, gate: 'face check due' }),
  newMember(6, '阿禾', { ...inBeijing, sex: 2, gate: 'no identity' }),
  newMember(7, '周远', { ...inBeijing, sex: 1, gate: 'refused' }),
  newMember(Number(settings.serviceAccount), 'Quarnivox客服', { head_img: '/static/logo.svg' }),
  newMember(Number(settings.readingAccount), '解读助手', { head_img: '/static/logo.svg' }),
  ...townsfolk().map(({ id, nickname, ...own }) => newMember(id, nickname, own)),
])

/** Without those who have deleted their account. */
export const currentMembers = () => members().filter(({ gone }) => !gone)
export const memberById = (id: unknown) => members().find(member => same(member.id, id))
export const memberByMobile = (mobile: string) => (mobile ? members().find(member => member.mobile === mobile) : undefined)

/** Made from the member, so that a restart of the local server signs nobody out. */
export const tokenOf = ({ id, logins }: Member) => `${id}-${md5(`local login ${id} ${logins}`)}`

export function memberByToken(token = '') {
  const member = memberById(token.split('-')[0])
  return member && tokenOf(member) === token ? member : undefined
}

/** The record as the app gets it: it tells that a PIN is set, never the PIN. */
export function recordOf({ passwordDigest, pinDigest, gate, guided, since, coins, logins, gone, ...record }: Member): UserInfo {
  return { ...record, currency: coins, pay_password: pinDigest ? '******' : '' }
}
