import { computed, reactive, ref } from 'vue'
import { listOf, SILENT } from '@/core/answers'
import { keepCurrent } from '@/core/current'
import type { Numeric } from '@/core/endpoints'
import { type Loading, useLoading } from '@/core/loading'
import { handleLogin } from '@/core/messaging'
import { noticeLater } from '@/core/reports'
import { currentMember } from '@/core/session'
import { FREE_SERVICE, type Origin } from '@/features/counselling/ordering/road'
import { storeDetail } from '@/features/counselling/slots/storedDetails'
import { Collectable } from '@/features/kit/favourites/api'
import { SERVICE } from '@/features/kit/routes/openProfile'
import { shareLink } from '@/features/kit/sharing/links'
import type { ShareData } from '@/features/kit/sharing/share'
import { affiliatedStores } from '@/features/stores/directory/api'
import { same } from '@/platform/basics'
import { events } from '@/platform/events'
import { modal, toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { givenIn, type Query } from '@/platform/routes'
import { hasToken } from '@/platform/storage'
import { onlineService, otherOffers, serviceBanners, ServicePlace } from './api'
import { priced } from './price'
import { switchesOf } from './switches'

function greet({ call_ready, is_now_call, subscribe_id }: Query) {
  noticeLater()
  if (call_ready === '1' && is_now_call === '2') void toast('请支付订单后发起咨询', { ms: 3000 })
  if (subscribe_id) void modal({ title: '通话提示', text: '咨询师向您发起通话', ok: '立即回拨', cancel: false })
}

export function useOnlineDetail() {
  const page = usePage<'/pages/counsel/onlineCounsel/onlineCounselDetail'>()
  const query = givenIn(page.query)
  const { id = '', relatives, is_share, listener_id = 0, article_details_id = 0 } = query

  const detail: Loading<ReturnType<typeof priced>> = useLoading(
    () =>
      onlineService({
        id,
        login_type: hasToken() ? 1 : 2,
        type: query.open_type === '2' ? 2 : undefined,
        caper_id: relatives === '1' ? 2 : undefined,
        is_share,
      }),
    ({ response_data }) => response_data && priced(response_data, relatives),
  )
  /** 1 for the discount zone: a discounted service has its discount wherever it was found. */
  const zone = computed(() => (detail.value?.typech ? 1 : (query.zone ?? 0)))
  const banners = useLoading(serviceBanners, answer => listOf(answer.data), SILENT)
  const recommended = useLoading(
    () => otherOffers({ type: 1, id, is_coupon: detail.value?.is_coupon, zone: zone.value }),
    answer => listOf(answer.data),
    SILENT,
  )
  const stores = useLoading(
    () => affiliatedStores({ status: 2, member_id: detail.value!.member_id }),
    answer => (same(answer.status, 1) ? listOf(answer.response_data?.list).flatMap(entry => entry.store_info ?? []) : []),
    SILENT,
  )

  greet(query)
  page.onLoad(banners.again)
  page.onShow(() => handleLogin(currentMember()))
  keepCurrent(async () => {
    storeDetail('online', null)
    await detail.again()
    if (detail.state !== 'ready' || !detail.value) return
    storeDetail('online', detail.value)
    await Promise.all([recommended.again(), stores.again()])
  })

  events.on('online_pay_success', () => {
    if (same(detail.value?.advisory_type, 2)) void toast('请于预约开始前在我的订单内发起咨询', { ms: 3000 })
  })

  const chosenStore = ref<Numeric>()
  const origin = computed((): Origin => {
    const { small_shop_id, from_member_id: from_id, qingan_id, type_y } = query
    const usual = same(detail.value?.type, ServicePlace.offline) ? stores.value?.[0]?.id : 0
    const store_id = chosenStore.value ?? (Number(query.store_id) || usual)
    return {
      store_id,
      small_shop_id,
      from_id,
      zone: zone.value,
      is_share,
      qingan_id,
      listener_id,
      article_details_id,
      relatives,
      type_y,
    }
  })

  const free = computed(() => same(query.type_y, FREE_SERVICE) || !!Number((detail.value?.order_info || {}).medical))

  const switches = switchesOf(detail, Collectable.service)

  const shareData = computed((): ShareData => {
    const { c_class_title, member, title = '', member_head_img, price_news } = detail.value ?? {}
    return {
      title: listOf(c_class_title).join('|'),
      label: `【${member?.name ?? ''}】${title}`,
      img_src: member_head_img,
      href: shareLink(SERVICE, {
        id,
        from_member_id: currentMember()?.id,
        open_type: 2,
        relatives: relatives ?? 0,
        zone: zone.value,
        is_share: is_share ?? 0,
        price_new: (Number(relatives) ? price_news : query.price_new) ?? '',
        listener_id,
        article_details_id,
      }),
    }
  })

  return reactive({ detail, banners, recommended, stores, chosenStore, origin, free, shareData, ...switches })
}
