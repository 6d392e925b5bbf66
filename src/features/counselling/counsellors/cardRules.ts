import { listOf } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { formatPrice, toFen } from '@/core/money'
import { ellipsText } from '@/core/text'
import type { Tags } from '@/features/kit/people/api'
import { ON_CONSULTATIONS, PACKAGE, PROFILE, SERVICE } from '@/features/kit/routes/openProfile'
import { same } from '@/platform/basics'
import type { CounsellorServiceRow } from './api'
import type { Route } from '@/platform/pageTable'

/** The values of `navigate`. */
export const Layout = { plain: 1, relatives: 2, discount: 3, teacher: 13, distribution: 888 } as const

export interface ServiceListMode {
  navigate?: Numeric
  /** 1000: discount packages. In distribution, 888 names the member as a package's listener, 999 only as its sharer. */
  istype?: Numeric
  /** 71: cards open the counsellor's profile. */
  type_type?: Numeric
  /** 2: the rows are packages. */
  isPackage?: Numeric
  qingan_id?: Numeric
}

type Target = [Route, object]

function distributedTarget({ id, is_type }: CounsellorServiceRow, { istype }: ServiceListMode, me?: number): Target | undefined {
  const shared = { id, from_member_id: me }
  if (same(is_type, 1)) return [SERVICE, { ...shared, listener_id: me, open_type: 2 }]
  if (!same(is_type, 2)) return
  if (same(istype, 888)) return [PACKAGE, { ...shared, listener_id: me }]
  if (same(istype, 999)) return [PACKAGE, shared]
}

/** Where a service card leads; `me` is the signed-in member's id. */
export function serviceTarget(row: CounsellorServiceRow, mode: ServiceListMode, me?: number): Target | undefined {
  const { id } = row
  if (same(mode.type_type, 71)) return [PROFILE, { member_id: row.member?.member_id, ...ON_CONSULTATIONS }]
  if (same(mode.istype, 1000)) return [PACKAGE, { id, zone: 1 }]
  if (same(mode.isPackage, 2)) return [PACKAGE, { id }]
  switch (Number(mode.navigate)) {
    case Layout.relatives:
      return [SERVICE, { relatives: 1, id, price_new: row.price_new }]
    case Layout.discount:
      return [SERVICE, { relatives: 2, id, price_new: toFen(row.price_now), zone: 1, qingan_id: mode.qingan_id ?? 0 }]
    case Layout.distribution:
      return distributedTarget(row, mode, me)
    default:
      return [SERVICE, { id }]
  }
}

/** In CNY, as the card shows them. */
export function pricesOf(
  { price, price_new, price_now }: CounsellorServiceRow,
  layout: number,
): { now?: Numeric; former?: Numeric } {
  if (layout === Layout.discount) return { now: price_now, former: Number(price) ? price : undefined }
  if (layout !== Layout.relatives) return { now: price && formatPrice(price) }
  const isLowered = Number(price) > 20_000 && !same(price, price_new ?? 0)
  return { now: price_new && formatPrice(price_new), former: isLowered ? formatPrice(price, 1) : undefined }
}

export const tagNames = (tags: Tags | undefined, most: number) =>
  listOf(tags || [])
    .slice(0, most)
    .map(tag => tag.tag_name)

export const shortTags = (tags?: Tags) => tagNames(tags, 3).map(name => ellipsText(name, 4))

export const OTHER_TAGS = '其他...'
