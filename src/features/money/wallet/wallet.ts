import { computed, reactive, ref } from 'vue'
import { isOk, quietly, succeeded } from '@/core/answers'
import { counsellorCheck } from '@/core/api'
import type { Numeric } from '@/core/endpoints'
import { oneAtATime } from '@/core/taps'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import * as api from './api'

const NO_DEPOSIT = 2

export const openEarnings = (amount: Numeric | undefined, istype: 1 | 3) =>
  pages.open('/pages/min/my/cashWidthdraw1', { istype }, { note: { amount } })
export const openScholarship = (istype: 1 | 3 | 4) => pages.open('/pages/min/my/scholarship/scholarship', { istype })

/** The figures above the ledger. Each is asked for by itself; one that is undefined has no card. */
export function useWallet() {
  const page = usePage()
  const summary = ref<api.WalletSummary>()
  const isCounsellor = ref(false)
  const cartDeposit = ref<Numeric>()
  const figures = reactive<{ commission?: Numeric; president?: Numeric; lecturer?: Numeric }>({})

  async function loadSummary() {
    const answer = await api.walletSummary()
    if (succeeded(answer)) summary.value = answer.data
  }

  async function loadCommission() {
    const answer = await api.commission()
    figures.commission = isOk(answer) ? answer.revenue : undefined
  }

  async function loadPresidentDeposit() {
    const answer = await api.presidentDeposit()
    figures.president = isOk(answer) ? answer.price : undefined
  }

  async function loadLecturerDeposit() {
    const answer = await api.lecturerDeposit()
    if (isOk(answer)) figures.lecturer = answer.price
    else if (same(answer.code, NO_DEPOSIT)) figures.lecturer = undefined
  }

  async function loadCartDeposit() {
    const { price_pay } = await api.cartDeposit()
    cartDeposit.value = Number(price_pay) ? price_pay : undefined
  }

  const load = () =>
    Promise.all([loadSummary(), loadCommission(), loadPresidentDeposit(), loadLecturerDeposit(), loadCartDeposit()])

  page.onLoad(async () => (isCounsellor.value = isOk(await counsellorCheck())))

  /** True when the deposit has come back. */
  const returnCarDeposit = oneAtATime(async () => {
    const answer = await withLoading('', api.returnCarDeposit())
    if (!succeeded(answer)) return false
    void toast(answer.msg)
    await quietly(loadCartDeposit())
    return true
  })

  const cards = computed(() =>
    [
      {
        name: '收益押金',
        figure: isCounsellor.value ? (summary.value?.deposit ?? '--') : undefined,
        open: () => pages.open('/pages/min/my/scholarship/deposit', { istype: 3 }),
      },
      { name: '业绩提成', figure: figures.commission, open: () => openEarnings(figures.commission, 3) },
      { name: '总裁押金', figure: figures.president, open: () => openScholarship(1) },
      { name: '讲师押金', figure: figures.lecturer, open: () => openScholarship(4) },
    ].filter(({ figure }) => figure !== undefined),
  )

  return reactive({ summary, cartDeposit, cards, load, returnCarDeposit })
}
