import * as api from '@/features/courses/relatives/api'
import { same } from '@/platform/basics'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { icon } from '@server/samples/addresses'
import { memberById } from '@server/world/account/members'
import { serviceRow } from '@server/world/counselling/counsellorRows'
import { isForRelatives, services, unitPrice } from '@server/world/counselling/counsellors'
import { campById, isOver } from '@server/world/courses/camps'
import { relatives, relativesOf } from '@server/world/courses/relatives'
import { mentions } from '@server/world/keywords'
import { drop, nextId } from '@server/world/state'

const ANCHOR = { as: '13800000003' }
examples({
  '/pages/min/Belv_style_relatives/index': { query: { istype: 2, nums: 3, open_id: 1, sign_ids: '[7400]' }, ...ANCHOR },
  '/pages/min/Belv_style_relatives/add': ANCHOR,
  '/pages/min/Belv_style_relatives/belv_list': { visitors: true },
})

const UNKNOWN = refuse('亲属不存在')

forMembers(api.myRelatives, (fields, member) => {
  const { count, data } = paged(relativesOf(member), fields)
  const signedIn = campById(fields.hid)?.signedIn
  return {
    count,
    data: data.map(({ id, name, mobile }) => ({ id, name, mobile, is_self: 1, checked: Number(!!signedIn?.has(id)) })),
  }
})

const misses = ({ name, mobile }: Record<'name' | 'mobile', string>) =>
  !name.trim() || !/^\d{8,11}$/.test(mobile) ? refuse('请填写正确的姓名和电话') : undefined

// A repeat, as after a lost reply, adds nobody.
forMembers(api.addRelative, ({ name, mobile }, member) => {
  const refusal = misses({ name, mobile })
  if (refusal) return refusal
  if (relativesOf(member).some(known => known.name === name.trim() && known.mobile === mobile)) return
  relatives().unshift({ id: nextId(), owner: member.id, name: name.trim(), mobile })
})

forMembers(api.editRelative, ({ id, name, mobile }, member) => {
  const known = relativesOf(member).find(one => same(one.id, id))
  return known ? (misses({ name, mobile }) ?? void Object.assign(known, { name: name.trim(), mobile })) : UNKNOWN
})

// Whoever is gone already, as after a lost reply, is deleted too.
forMembers(api.removeRelative, ({ id }, member) => {
  const known = relativesOf(member).find(one => same(one.id, id))
  drop(relatives(), one => one === known)
})

forMembers(api.signIntoCamp, ({ id, value }, member) => {
  const camp = campById(id)
  if (!camp) return refuse('请先打开疗愈营，再选择同行的亲属')
  if (isOver(camp)) return refuse('活动已结束')
  const own = relativesOf(member).map(one => one.id)
  const chosen = own.filter(one => value.split(',').includes(String(one)))
  if (chosen.length > camp.places) return refuse(`最多可添加${camp.places}人`)
  for (const one of own) camp.signedIn.delete(one)
  for (const one of chosen) camp.signedIn.add(one)
})

answer(api.relativesServices, ({ keywords, ...paging }, viewer) => {
  const offered = services().filter(
    service => isForRelatives(service) && mentions(keywords, service.title, memberById(service.counsellorId)!.nickname),
  )
  const { count, data } = paged(offered, paging)
  return {
    count,
    data: data.map(service => {
      const row = serviceRow(service)
      return {
        ...row,
        price_new: unitPrice(service, { caper_id: 2 }, viewer),
        member: { ...row.member, belvaneimg: icon('love') },
      }
    }),
  }
})
