import { settings } from '@/platform/settings'
import { lecturerDeposit, presidentDeposit, subsidy } from './api'

export const SUBSIDY = {
  api: subsidy,
  scene: settings.subsidyScene,
  title: '领取投流补贴',
  headline: '今日可领投流补贴',
  collected: '已领投流补贴',
  heading: '领取明细',
}
const deposit = { scene: settings.depositScene, headline: '可释放押金', collected: '已释放押金', heading: '押金释放明细' }

const KINDS: Record<string, typeof SUBSIDY> = {
  1: { ...deposit, api: presidentDeposit, title: '总裁押金' },
  4: { ...deposit, api: lecturerDeposit, title: '讲师押金' },
}
export const dailyClaimKind = (istype = '') => KINDS[Number(istype)] ?? SUBSIDY

export const CLAIM_STATES: Record<string, string> = { 1: '到账中', 2: '已到账', 3: '已驳回' }
