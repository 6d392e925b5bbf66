import { computed, reactive, ref, shallowRef } from 'vue'
import { isOk } from '@/core/answers'
import type { Answer } from '@/core/endpoints'
import { usePaging } from '@/core/paging'
import { Layout } from '@/features/counselling/counsellors/cardRules'
import { openMyOrders } from '@/features/kit/routes/openers'
import { same } from '@/platform/basics'
import { pages, usePage } from '@/platform/pages'
import { discountedPackages, discountedServices, listeningOffers, saleOffers, type Zone, ZoneStyle } from './api'

interface ZoneKind {
  offers: typeof discountedServices
  /** In a zone whose offers members pass on: the `istype` of their promotion orders. */
  promoted?: number
}

const SERVICES: ZoneKind = { offers: discountedServices }
const KINDS = new Map<string, ZoneKind>([
  ['888', { offers: listeningOffers, promoted: 2 }],
  ['999', { offers: saleOffers, promoted: 3 }],
  ['1000', { offers: discountedPackages }],
])

/** With `servicesOnly`, every `istype` names a zone of discounted services. */
export function useZone(servicesOnly?: boolean) {
  const page = usePage()
  const istype = page.query.istype || '6'
  const { offers, promoted } = (!servicesOnly && KINDS.get(istype)) || SERVICES

  const head = shallowRef<Answer<Zone>>()
  const keyword = ref('')
  let keywords = ''

  const list = usePaging(
    async paging => {
      const answer = await offers({ istype, ...paging, keywords })
      if (paging.page === 1 && isOk(answer)) head.value = answer
      return answer
    },
    { num: 20 },
  )
  page.onLoad(list.again)
  page.onPullDown(() => {
    keywords = keyword.value = ''
    return list.refresh()
  })

  function doSearch() {
    keywords = keyword.value
    return list.reset()
  }

  const cardMode = computed(() => {
    const huodong = head.value?.huodong
    if (servicesOnly) return { huodong, navigate: Layout.discount }
    const navigate = same(huodong, ZoneStyle.promotion) ? Layout.distribution : Layout.discount
    return { huodong, navigate, istype, qingan_id: page.query.qingan_id }
  })

  const openOrders = () =>
    promoted ? pages.open('/pages/min/generalization/generalization', { istype: promoted }) : openMyOrders('bought')

  return reactive({ head, keyword, list, cardMode, promoted, doSearch, openOrders })
}
