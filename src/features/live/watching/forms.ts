import { APP_VIEWER, type ViewerHost, WEB_VIEWER } from '@/features/live/room/hosts'

/** All that differs between the two pages that show a room which is anchored from a browser. */
export interface ViewerForm {
  host: ViewerHost
  /** The sign-in takes the place of the page, and doesn't lie over it. */
  givesWayToSignIn: boolean
  /** A guest begins with their camera, and not with the microphone alone. */
  cameraAtFirst: boolean
  shares: boolean
  unfollows: boolean
  /** From the word that the anchor has ended the live to the page's leaving. */
  leavesAfterEnd: number
}

export const IN_APP: ViewerForm = {
  host: APP_VIEWER,
  givesWayToSignIn: true,
  cameraAtFirst: false,
  shares: true,
  unfollows: true,
  leavesAfterEnd: 1000,
}

export const IN_BROWSER: ViewerForm = {
  host: WEB_VIEWER,
  givesWayToSignIn: false,
  cameraAtFirst: true,
  shares: false,
  unfollows: false,
  leavesAfterEnd: 0,
}
