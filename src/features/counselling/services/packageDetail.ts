import { computed, reactive } from 'vue'
import { listOf, SILENT } from '@/core/answers'
import { useLoading } from '@/core/loading'
import { handleLogin } from '@/core/messaging'
import { currentMember } from '@/core/session'
import { OfferKind } from '@/features/counselling/ordering/api'
import { Collectable } from '@/features/kit/favourites/api'
import { PACKAGE } from '@/features/kit/routes/openProfile'
import { shareLink } from '@/features/kit/sharing/links'
import type { ShareData } from '@/features/kit/sharing/share'
import { same } from '@/platform/basics'
import { events } from '@/platform/events'
import { usePage } from '@/platform/pages'
import { givenIn } from '@/platform/routes'
import { otherOffers, packageInfo } from './api'
import { switchesOf } from './switches'

export function usePackageDetail() {
  const page = usePage<'/pages/set-meal/set-meal'>()
  const query = givenIn(page.query)
  const { id = 0, zone = 0, listener_id = 0, article_details_id = 0, small_shop_id, from_member_id = 0 } = query

  const detail = useLoading(
    () => packageInfo({ id, zone }),
    ({ response_data: record }) =>
      record && { ...record, type_id: OfferKind.package, price: same(zone, 1) ? record.price_now : record.price },
  )
  const recommended = useLoading(
    () => otherOffers({ type: 2, id }),
    answer => listOf(answer.data),
    SILENT,
  )
  page.onLoad(() => Promise.all([detail.again(), recommended.again()]))
  page.onShow(() => handleLogin(currentMember()))
  // Its price may have changed.
  events.on('own_records_stale', () => page.isOnTop() && detail.again())

  /** The stores to choose from; none for a buyer who comes from a store's page. */
  const stores = computed(() => (Number(query.store_id) ? [] : listOf(detail.value?.affiliation_list)))
  const origin = computed(() => {
    const store_id = stores.value[0]?.id ?? query.store_id
    return { store_id, small_shop_id, from_id: from_member_id, listener_id, article_details_id, zone }
  })

  const shareData = computed((): ShareData => {
    const { class_title, member, title = '', member_head_img } = detail.value ?? {}
    return {
      title: class_title,
      label: `【${member?.name ?? ''}】${title}`,
      img_src: member_head_img,
      href: shareLink(PACKAGE, { id, from_member_id: currentMember()?.id, listener_id, article_details_id, zone }),
    }
  })

  return reactive({ detail, recommended, stores, origin, shareData, ...switchesOf(detail, Collectable.package) })
}
