import { main, type Numeric, rest } from '@/core/endpoints'
import { type Releases, VERSION_PATH } from './release'

/** For the download pages. `type` 1 Android, 2 iOS. */
export const releases = rest<{ type: number }, Releases>(VERSION_PATH)

/** `type` tells which prompt led to the download. */
export const countDownload = main<{ type: Numeric }>('/User/memberDownload')
