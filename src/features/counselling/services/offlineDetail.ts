import { computed, ref } from 'vue'
import { succeeded } from '@/core/answers'
import { useLoading } from '@/core/loading'
import { oneAtATime, singleTap } from '@/core/taps'
import { ellipsMoblie } from '@/core/text'
import { storeDetail } from '@/features/counselling/slots/storedDetails'
import { restFavouriteSwitch } from '@/features/kit/favourites/api'
import { setFollow } from '@/features/kit/people/api'
import { placeNames } from '@/features/kit/regions/places'
import { same } from '@/platform/basics'
import { events } from '@/platform/events'
import { toast } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { offlineService, orderedService } from './api'

const PAID = 2

export function useOfflineDetail() {
  const page = usePage()
  const { id = '', order_number } = { ...page.query, ...(page.note as { order_number?: string }) }

  const detail = useLoading(
    () => (order_number ? orderedService({ sn: order_number }) : offlineService({ id })),
    answer => answer.response_data,
  )
  async function load() {
    storeDetail('offline', null)
    await detail.again()
    if (detail.state === 'ready') storeDetail('offline', detail.value ?? null)
  }
  page.onLoad(load)

  const paidJustNow = ref(false)
  events.on('offline_pay_success', paid => {
    if (same(paid, 1)) paidJustNow.value = true
    void load()
  })

  /** Phone and address, masked for everybody who hasn't paid for a slot. */
  const contact = computed(() => {
    const { order_info, mobile = '', address } = detail.value ?? {}
    const { a_province_name: province_name, a_city_name: city_name, a_area_name: area_name } = detail.value ?? {}
    const place = placeNames({ province_name, city_name, area_name })
    const paid = order_info && (paidJustNow.value || same(order_info.order_status, PAID))
    const shown = paid ? String : ellipsMoblie
    return { mobile: shown(mobile), address: shown([...place, address].join(' ').trim()) }
  })

  function chooseTime() {
    // Another service's page, opened and left meanwhile, may have stored its own.
    storeDetail('offline', detail.value!)
    pages.open('/pages/counsel/offlineCounsel/selectCounselTime', { set_range_time: 60 })
  }

  const collect = singleTap(
    oneAtATime(async () => {
      const collected = same(detail.value!.is_coll, 1)
      const deed = collected ? '取消收藏' : '收藏'
      const answer = await restFavouriteSwitch({ type: 2, object_id: detail.value!.id }, !collected)
      if (!succeeded(answer, { refused: () => toast(`${deed}失败`) })) return
      detail.value!.is_coll = collected ? 2 : 1
      void toast(`${deed}成功`)
    }),
  )

  const follow = singleTap(async () => {
    const type = same(detail.value!.is_attention, 1) ? 2 : 1
    if (succeeded(await setFollow({ to_member_id: detail.value!.member_id, type }))) detail.value!.is_attention = type
  })

  return { detail, contact, chooseTime, collect, follow }
}
