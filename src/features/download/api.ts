import { main, type Numeric } from '@/core/endpoints'

/** `type` tells which prompt led to the download. */
export const countDownload = main<{ type: Numeric }>('/User/memberDownload')
