import { applyForStore } from '@/features/stores/certification/api'
import { ReviewState, StoreType } from '@/features/stores/directory/api'
import { forMembers, refuse } from '@server/frame'
import { reviewed } from '@server/reviews'
import { examples } from '@server/routeList'
import { isSmsCode } from '@server/world/account/sms'
import { placeByIds } from '@server/world/kit/regions'
import { fullAddress, newStore, stores } from '@server/world/stores/stores'
import { state } from '@server/world/state'
import { groupRefusal, listFrom } from './management'

const KINDS: Record<number, string> = {
  [StoreType.hypnosisCentre]: '催眠中心',
  [StoreType.listeningGroup]: '倾听小组',
  [StoreType.offline]: '线下门店',
}
/** A code as the franchise office gives it out. */
const FRANCHISE_CODE = /^[A-Za-z0-9-]{4,20}$/

/** What only the reviewer reads, by store. */
const papers = state(() => new Map<number, { license: string; franchise_code: string; room_number: string }>())

forMembers(applyForStore, (fields, member) => {
  const { name, code, license, franchise_code, room_number, start_time, end_time, address, phone, thumb, t_content } = fields
  const kind = Number(fields.store_type)
  if (!KINDS[kind]) return refuse('门店类型不正确')
  const isGroup = kind === StoreType.listeningGroup
  const refusal = isGroup && groupRefusal(member)
  if (refusal) return refusal
  if (!isSmsCode(code)) return refuse('验证码错误')
  const place = placeByIds(fields.province_id, fields.city_id, fields.area_id)
  const premises = [place.area_id, address, phone, start_time, end_time, license]
  if (![name.trim(), thumb, t_content.trim(), ...(isGroup ? [] : premises)].every(Boolean)) return refuse('资料不完整')
  if (kind === StoreType.hypnosisCentre && !FRANCHISE_CODE.test(franchise_code)) return refuse('加盟码不正确')
  if (stores().some(store => store.ownerId === member.id && store.name === name && store.review === ReviewState.waiting))
    return refuse('该门店正在审核中，请勿重复提交')
  const store = newStore({
    ownerId: member.id,
    kind,
    name,
    // A group meets in calls, and is at home where its leader is.
    place: isGroup ? placeByIds(member.province_id, member.city_id, member.area_id) : place,
    picture: thumb,
    introduction: t_content,
    ...(!isGroup && {
      pictures: listFrom(fields.store_pic),
      tags: listFrom(fields.tag_ids),
      opens: start_time,
      closes: end_time,
      address,
      phone,
    }),
  })
  stores().push(store)
  papers().set(store.id, { license, franchise_code, room_number })
  return { response_data: { id: store.id } }
})

reviewed('store', {
  title: '门店认证',
  page: '/pages/min/Store-management/store-depend',
  waiting: () => stores().filter(({ review }) => review === ReviewState.waiting),
  member: store => store.ownerId,
  facts(store) {
    const { license, franchise_code, room_number } = papers().get(store.id) ?? {}
    return {
      类型: KINDS[store.kind]!,
      名称: store.name,
      照片: store.pictures,
      简介: store.introduction,
      ...(store.address && { 地址: fullAddress(store), 营业时间: `${store.opens}-${store.closes}`, 电话: store.phone }),
      ...(license && { 营业执照: [license] }),
      ...(franchise_code && { 加盟码: franchise_code, 咨询室: room_number ?? '' }),
    }
  },
  pass: store => void (store.review = ReviewState.passed),
  reject: (store, refusal) => void Object.assign(store, { review: ReviewState.refused, refusal }),
})

examples({ '/pages/min/authentication/studio': { as: '13800000002' } })
