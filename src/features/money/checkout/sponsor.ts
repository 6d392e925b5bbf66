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

/** Viewers who come to a browser-anchored live through a sponsor's link pay with that sponsor's codes: all must be there. */
export const hasAllCodes = ({ xcx_qrcode, weixin_zhifu, zhifubao_zhifu }: Partial<UserInfo> = {}) =>
  !!xcx_qrcode && !!weixin_zhifu && !!zhifubao_zhifu
