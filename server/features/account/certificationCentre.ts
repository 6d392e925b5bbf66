/** What members are certified as: the centre's rows, the applications, and what their review brings about. */
import type { Application as Form } from '@/features/account/certification/api'
import * as api from '@/features/account/certificationCentre/api'
import { kindOf, SHORTEST_INTRODUCTION } from '@/features/account/certificationCentre/kinds'
import { placeNames } from '@/features/kit/regions/places'
import { same } from '@/platform/basics'
import { forMembers, refuse, type Sent } from '@server/frame'
import { reviewed } from '@server/reviews'
import { examples } from '@server/routeList'
import { certificate, face, icon } from '@server/samples/addresses'
import { type Member, memberById } from '@server/world/account/members'
import { isSignedBy, OTHER_IDENTITY } from '@server/world/account/identity'
import { isSmsCode } from '@server/world/account/sms'
import { admitCounsellor, CONCERNS, counsellorById } from '@server/world/counselling/counsellors'
import { textsToMend } from '@server/world/counselling/profileTexts'
import { placeByIds } from '@server/world/kit/regions'
import { due } from '@server/world/money/deposits'
import { daysAgo, nextId, SEEDS_FROM, state } from '@server/world/state'

const { CertificationState: State, RelativesState } = api

interface Offered {
  id: number
  title: string
  picture: string
  /** The deposit kind of its fee, which is due before one can apply. */
  fee?: number
}

const OFFERED: Offered[] = [
  { id: 1, title: '二级咨询师认证', picture: 'certificate' },
  { id: 2, title: '三级咨询师认证', picture: 'certificate-2' },
  { id: 3, title: 'Belvane催眠高级认证', picture: 'moon-stars' },
  { id: 4, title: '精神科医师认证', picture: 'stethoscope' },
  { id: 5, title: '倾听者认证', picture: 'headphone', fee: 9 },
  { id: 6, title: '危机干预小组成员认证', picture: 'umbrella' },
  { id: 8, title: '推荐认证', picture: 'thumb-up-2' },
  { id: 9, title: '大咖认证', picture: 'mortarboard' },
  { id: 10, title: '塔罗师认证', picture: 'sparkles', fee: 10 },
  { id: 11, title: '欧卡师认证', picture: 'pic' },
  { id: 12, title: '笔迹分析师认证', picture: 'quill-pen' },
  { id: 13, title: '数字能量师认证', picture: 'hashtag' },
]
const titleOf = (type: number) => OFFERED.find(({ id }) => id === type)?.title ?? ''

interface Application {
  id: number
  member: number
  type: number
  state: number
  /** Why it was refused. */
  reason?: string
  info: api.CertificationApplication
  /** What else the reviewer goes by. */
  further: Record<string, string | string[]>
}

const TAGS = CONCERNS.map(({ id, title }) => ({ id, tag_name: title }))

const ABOUT_THE_COUNSELLOR: api.CertificationApplication = {
  head_img: face(2),
  name: '苏静宜',
  sex: 2,
  birthday: '1985-09-02',
  id_card_num: '110101198509020025',
  id_card_front: certificate(3),
  id_card_obverse: certificate(4),
  holding_idcard_pic: certificate(5),
  paperwork_thumb: certificate(1),
  t_content:
    '从业十二年，擅长以催眠放松配合谈话，陪来访者处理焦虑与失眠。近三年系统学习欧卡与表达性艺术治疗，在团体中带领过六十余场欧卡体验。',
  tag_arr: TAGS.slice(0, 3),
}

/** The newest first. */
export const applications = state<Application[]>(() => [
  {
    id: SEEDS_FROM.account + 1,
    member: 2,
    type: 11,
    state: State.refused,
    reason: '欧卡证书缺少发证机构盖章，请补拍完整证书后重新提交',
    info: ABOUT_THE_COUNSELLOR,
    further: {},
  },
  {
    id: SEEDS_FROM.account,
    member: 2,
    type: 9,
    state: State.underReview,
    info: ABOUT_THE_COUNSELLOR,
    further: {},
  },
])
const latestOf = (member: Member, type?: number) =>
  applications().find(one => one.member === member.id && (!type || one.type === type))

function stateOf(member: Member, { id, fee }: Offered) {
  if (member.verify_types.some(type => same(type, id))) return textsToMend().get(member.id) === id ? State.editable : State.passed
  const latest = latestOf(member, id)
  if (latest) return latest.state
  return fee && due(member, fee) > 0 ? State.feeDue : State.none
}

forMembers(api.certifications, (_, member) => {
  const kinds = OFFERED.map(kind => ({
    id: kind.id,
    title: kind.title,
    thumb: icon(kind.picture),
    verif_status: stateOf(member, kind),
    ...(kind.fee && { margin_type: kind.fee, margin_title: '交纳认证费' }),
  }))
  const relatives = {
    id: api.RELATIVES,
    title: 'Belvane亲属咨询师认证',
    thumb: icon('heart'),
    verif_status: relativeOf(member).is_status,
    shop: 'relatives',
  }
  const texts = {
    id: api.PROFILE_TEXTS,
    title: '咨询师简介',
    thumb: icon('edit'),
    verif_status: counsellorById(member.id) ? State.underReview : State.none,
  }
  const latest = latestOf(member)
  const refusal = latest?.reason && { refuse_list: { refuse_description: latest.reason } }
  return { response_data: [...kinds, relatives, texts], info: latest ? { ...latest.info, ...refusal } : ('' as const) }
})

/** Why an application can't go to the reviewers. */
function obstacleTo(fields: Sent<Form>, member: Member) {
  const offered = OFFERED.find(({ id }) => same(id, fields.verif_type))
  if (!offered) return '认证类型不正确'
  const { underReview, passed, editable, feeDue } = State
  const now = stateOf(member, offered)
  if (now === underReview) return '资料正在审核中，请勿重复提交'
  if (now === passed || now === editable) return '您已通过该认证'
  if (now === feeDue) return '请先交纳认证费'
  if (fields.v_mobile !== member.mobile || !isSmsCode(fields.code)) return '验证码错误'
  const kind = kindOf(offered.id)
  const { name, sex, birthday, area_id, id_card_num, id_card_front, id_card_obverse, holding_idcard_pic, t_content } = fields
  const required = [name, sex, birthday, Number(area_id), id_card_num, id_card_front, id_card_obverse, holding_idcard_pic]
  if (kind.tags) required.push(fields.tag_ids)
  if (kind.post) required.push(fields.inauguration)
  if (kind.certificate) required.push(fields.certificate)
  if (!required.every(Boolean) || t_content.length < SHORTEST_INTRODUCTION) return '资料不完整'
  return isSignedBy(member, name, id_card_num) ? undefined : OTHER_IDENTITY
}

export function fileApplication(fields: Sent<Form>, member: Member) {
  const obstacle = obstacleTo(fields, member)
  if (obstacle) return refuse(obstacle)
  const { name, sex, birthday, id_card_num, id_card_front, id_card_obverse, holding_idcard_pic, paperwork_thumb } = fields
  const { t_content, certificate, inauguration, province_id, city_id, area_id } = fields
  applications().unshift({
    id: nextId(),
    member: member.id,
    type: Number(fields.verif_type),
    state: State.underReview,
    info: {
      head_img: fields.head_img || member.head_img,
      ...{ name, sex, birthday, id_card_num, id_card_front, id_card_obverse, holding_idcard_pic, paperwork_thumb, t_content },
      senior_certificate: certificate || fields.senior_certificate,
      tag_arr: TAGS.filter(tag => fields.tag_ids.split(',').includes(String(tag.id))),
    },
    further: {
      城市: placeNames(placeByIds(province_id, city_id, area_id)).join(''),
      ...(inauguration && { 任职: inauguration }),
      ...(certificate && { 证书: [certificate] }),
    },
  })
  return { response_data: true }
}

/** An ID number without its middle: the ends are enough for the reviewer, whose page anybody on this server can open. */
const masked = (number = '') => number.replace(/(?<=^.{6}).*(?=.{4}$)/, hidden => '*'.repeat(hidden.length))

reviewed('certification', {
  title: '资质认证',
  page: '/pages/min/authentication/my_authentication',
  waiting: () => applications().filter(one => one.state === State.underReview),
  member: one => one.member,
  facts: ({ type, info, further }) => ({
    认证: titleOf(type),
    姓名: info.name ?? '',
    身份证号: masked(info.id_card_num),
    身份证照片: [info.id_card_front, info.id_card_obverse, info.holding_idcard_pic].filter(one => one !== undefined),
    ...further,
    其他证件: (info.paperwork_thumb ?? '').split(',').filter(Boolean),
    擅长: (info.tag_arr ?? []).map(tag => tag.tag_name).join('、'),
    简介: info.t_content ?? '',
  }),
  pass(application) {
    application.state = State.passed
    const { type, info } = application
    const member = memberById(application.member)!
    member.verify_types = [...member.verify_types, type]
    member.name ||= info.name ?? ''
    admitCounsellor(member.id, {
      introduction: info.t_content ?? '',
      concernIds: (info.tag_arr ?? []).map(tag => Number(tag.id)),
    })
  },
  reject: (application, reason) => void Object.assign(application, { state: State.refused, reason }),
})

/** Applications to be certified as a relative, by member. Whoever has passed has `is_belvaneren` instead. */
const relatives = state(
  () =>
    new Map<number, { is_status: number; notes?: string }>([
      [5, { is_status: RelativesState.refused, notes: '未查询到您填写的亲属信息，请核对后重新提交' }],
    ]),
)
const relativeOf = (member: Member) =>
  member.is_belvaneren ? { is_status: RelativesState.passed } : (relatives().get(member.id) ?? { is_status: RelativesState.none })

forMembers(api.relativesStatus, (_, member) => ({ data: relativeOf(member) }))

forMembers(api.applyAsRelative, (_, member) => {
  const { is_status } = relativeOf(member)
  if (is_status === RelativesState.underReview) return refuse('您的申请正在审核中')
  if (is_status === RelativesState.passed) return refuse('您已通过认证')
  relatives().set(member.id, { is_status: RelativesState.underReview })
})

reviewed('relative', {
  title: 'Belvane亲属咨询师认证',
  page: '/pages/min/authentication/my_relatives',
  waiting: () => [...relatives()].flatMap(([id, { is_status }]) => (is_status === RelativesState.underReview ? { id } : [])),
  member: ({ id }) => id,
  facts: ({ id }) => ({ 姓名: memberById(id)!.name }),
  pass({ id }) {
    relatives().delete(id)
    memberById(id)!.is_belvaneren = 1
  },
  reject: ({ id }, notes) => void relatives().set(id, { is_status: RelativesState.refused, notes }),
})

/** When each member became a listening messenger, in Unix seconds. */
const messengers = state(() => new Map<number, number>())

forMembers(api.applyAsMessenger, (_, member) => {
  if (!member.verify_types.length) return refuse('请先完成倾听者或咨询师认证')
  messengers().set(member.id, messengers().get(member.id) ?? daysAgo(0))
})

const as = '13800000002'
examples({
  '/pages/min/authentication/my_authentication': { as },
  '/pages/min/authentication/verify_info': { query: { id: 1 } },
  '/pages/min/authentication/my_messenger': { query: { state: 0 }, as },
  '/pages/min/authentication/user_agreement': { visitors: true },
  '/pages/min/authentication/unknown_info': { visitors: true },
})
