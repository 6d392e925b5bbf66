import * as api from '@/features/points/addresses/api'
import { forMembers, refuse, type Sent } from '@server/frame'
import { examples } from '@server/routeList'
import { placeByIds } from '@server/world/kit/regions'
import { type Address, addresses, addressesOf, addressOf } from '@server/world/points/addresses'
import { drop, nextId } from '@server/world/state'

const GONE = refuse('地址不存在')

const rowOf = ({ id, name, mobile, place, detail, isDefault }: Address): api.DeliveryAddress => ({
  address_id: id,
  name,
  mobile,
  ...place,
  address_detail: detail,
  is_default: isDefault ? api.IS_DEFAULT : 1,
})

forMembers(api.deliveryAddresses, (_, member) => ({ data: addressesOf(member).map(rowOf) }))

forMembers(api.defaultAddress, (_, member) => {
  const chosen = addressesOf(member).find(({ isDefault }) => isDefault)
  return chosen ? { data: rowOf(chosen) } : refuse('请选择配送地址')
})

forMembers(api.makeDefault, ({ address_id }, member) => {
  const chosen = addressOf(member, address_id)
  if (!chosen) return GONE
  for (const one of addressesOf(member)) one.isDefault = one === chosen
  return { msg: '设置成功' }
})

type Typed = Pick<Sent<Parameters<typeof api.addAddress>[0]>, keyof Parameters<typeof api.addAddress>[0]>
function read({ name, mobile, province_id, city_id, area_id, address_detail }: Typed) {
  const place = placeByIds(province_id, city_id, area_id)
  if (!name.trim() || !address_detail.trim() || !place.province_id) return refuse('请完整填写信息')
  if (!api.isReceiversMobile(mobile)) return refuse('手机号格式不正确')
  return { name: name.trim(), mobile, place, detail: address_detail.trim() }
}

forMembers(api.addAddress, (sent, member) => {
  const typed = read(sent)
  if ('text' in typed) return typed
  // The first address is the default one.
  addresses().push({ ...typed, id: nextId(), member: member.id, isDefault: !addressesOf(member).length })
  return { msg: '添加成功' }
})

forMembers(api.editAddress, (sent, member) => {
  const edited = addressOf(member, sent.address_id)
  const typed = read(sent)
  if (!edited) return GONE
  if ('text' in typed) return typed
  Object.assign(edited, typed)
  return { msg: '修改成功' }
})

forMembers(api.deleteAddress, ({ address_id }, member) => {
  const gone = addressOf(member, address_id)
  if (!gone) return GONE
  drop(addresses(), one => one === gone)
  return { msg: '删除成功' }
})

examples({ '/pages/PointsMall/detailsMessage': { query: { type: 1 } } })
