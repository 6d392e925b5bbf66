import { same } from '@/platform/basics'
import { state } from '../state'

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
