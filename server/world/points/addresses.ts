import { same } from '@/platform/basics'
import type { Member } from '../account/members'
import { placeByIds, placeIn } from '../kit/regions'
import { SEEDS_FROM, state } from '../state'

export interface Address {
  id: number
  member: number
  name: string
  mobile: string
  place: ReturnType<typeof placeByIds>
  /** Street and house number. */
  detail: string
  /** Where goods are sent: one at most for each member. */
  isDefault: boolean
}

export const addresses = state<Address[]>(() => [
  {
    id: SEEDS_FROM.points + 420,
    member: 1,
    name: '林晓',
    mobile: '13800000001',
    place: placeIn('北京', '朝阳'),
    detail: '望京西路8号院3号楼1202',
    isDefault: true,
  },
  {
    id: SEEDS_FROM.points + 421,
    member: 1,
    name: '林妈妈',
    mobile: '13900001234',
    place: placeIn('杭州', '西湖'),
    detail: '文三路66号2单元501',
    isDefault: false,
  },
])

export const addressesOf = (member: Member) => addresses().filter(address => address.member === member.id)
export const addressOf = (member: Member, id: unknown) => addressesOf(member).find(address => same(address.id, id))
