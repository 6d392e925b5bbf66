/** How the build groups its modules. Left alone, it makes a tiny file for each set of screens that share something. */
import { resolve } from 'node:path'
import { normalizePath, type Rolldown } from 'vite'

type Graph = Pick<Rolldown.PluginContext, 'getModuleInfo'>

/** One file for all that these sources import, directly or not, but for what they load later or an earlier group holds. */
function around(name: string, sources: string[], only = /./) {
  let reached: Set<string> | undefined
  function reach(graph: Graph) {
    const found = new Set(sources.map(file => normalizePath(resolve('src', file))))
    for (const id of found) graph.getModuleInfo(id)?.importedIds.forEach(next => found.add(next))
    return found
  }
  const holds = (id: string, graph: Graph) => only.test(id) && (reached ??= reach(graph)).has(id)
  return { debugName: name, name: (id: string, graph: Graph) => (holds(id, graph) ? name : null) }
}

const HOME_TAB = 'pages/home/index_new.vue'
/** Popups that the home tab loads a moment later. Their widgets go into `house` too, as `widgets` grows with the app. */
const HOME_POPUPS = ['home/homeTab/HomeNotices', 'help/update/UpdataVersion', 'kit/notices/TextNotice'].map(
  name => `features/${name}.vue`,
)
const HOUSE = /src\/(ui|core|platform)\/|~icons/
/** Modules that are large and needed by few screens. */
const RARE = /platform\/(rtc|streams|calls|md5|media\/[A-Z])|RichText|richText|timePicker|Wheel/

export const groups = [
  // Without main.ts, which starts the app: a page beside the app may use what is in here.
  around('start', ['app/start.ts', 'app/warmUp.ts', 'ui/base.css']),
  around('house', [HOME_TAB, ...HOME_POPUPS], HOUSE),
  around('app', ['app/appObject.ts', 'app/TabBar.vue']),
  around('home', [HOME_TAB]),
  { name: 'widgets', test: (id: string) => /src\/(ui|core|platform)\//.test(id) && !RARE.test(id), minShareCount: 4 },
  { name: 'icons', test: /~icons/, minShareCount: 2 },
  around('payment', ['features/money/payment/PayTypeBox.vue', 'features/money/payment/hosting.ts']),
  around('checkout', ['features/money/checkout/CPopupCheckout.vue', 'features/money/checkout/AfterPayment.vue']),
  around('coupons', [
    'features/money/coupons/CouponCard.vue',
    'features/money/coupons/CouponNotes.vue',
    'features/money/couponShop/api.ts',
  ]),
  around('sharing', ['features/kit/sharing/Share.vue']),
]
