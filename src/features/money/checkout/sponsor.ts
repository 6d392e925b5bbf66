import { ref } from 'vue'
import { isOk, quietly } from '@/core/answers'
import type { UserInfo } from '@/core/member'
import { sponsorState } from './api'

/** Whether the member is a sponsor; no, until that is known. */
export function useSponsor() {
  const isSponsor = ref(false)
  void quietly(sponsorState()).then(answer => (isSponsor.value = !!answer && isOk(answer)))
  return isSponsor
}

/** Who comes through a sponsor's link to a browser-anchored live pays that sponsor, so their codes must be there. */
export const hasAllCodes = ({ xcx_qrcode, weixin_zhifu, zhifubao_zhifu }: Partial<UserInfo> = {}) =>
  !!xcx_qrcode && !!weixin_zhifu && !!zhifubao_zhifu
