import { onScopeDispose } from 'vue'
import { handleLogin, loginToMessaging, logoutOfMessaging } from '@/core/messaging'
import { mayCollectDeviceData, reportActivity, reportDevice } from '@/core/reports'
import { currentMember } from '@/core/session'
import { dropAbandonedLogin } from '@/features/account/signIn/pendingLogin'
import { same } from '@/platform/basics'
import { device } from '@/platform/device'
import { events } from '@/platform/events'
import { hideToast } from '@/platform/feedback'
import { im } from '@/platform/im'
import { stayAboveKeyboard } from '@/platform/keyboard'
import { launch } from '@/platform/launch'
import { push } from '@/platform/push'
import { storage } from '@/platform/storage'
import { checkArguments, followMiniPlayer, followPushes, followRecommendations } from './arrivals'
import { followFocus } from './focus'
import { followImEvents } from './imEvents'
import { setCallingListener } from './incomingCalls'
import { dropStrayTaps } from './strayTaps'

const SPLASH_STAYS = 1000

async function reportDeviceId() {
  const id = (await mayCollectDeviceData()) && (await device.id())
  if (id) await reportDevice(id)
}

function onLaunch() {
  dropAbandonedLogin()
  // 2 is left behind by an anchor's console whose tab was closed. A console that is still open sets it again at once.
  if (same(storage.get('ishasLogin'), 2)) storage.set('ishasLogin', '1')
  void reportActivity(1)
  launch.lockPortrait()
  checkArguments()
  launch.on('again', checkArguments)

  followPushes()
  followMiniPlayer()
  const member = currentMember()
  if (!member) return
  if (!same(im.userId, member.id)) loginToMessaging(member.id)
  void reportDeviceId()
}

function onShow() {
  void handleLogin(currentMember())
  push.clearAll()
  push.badge(0)
}

function onHide() {
  hideToast()
  events.clear('update')
}

/** What the app does at launch, on coming to the front and on going to the back. Its listeners end with the calling scope. */
export function runAppObject() {
  followFocus()
  dropStrayTaps()
  stayAboveKeyboard()
  followImEvents()
  followRecommendations()
  setCallingListener()
  onLaunch()
  onShow()
  launch.on('front', onShow)
  launch.on('back', onHide)

  const splash = setTimeout(launch.closeSplash, SPLASH_STAYS)
  onScopeDispose(() => {
    clearTimeout(splash)
    logoutOfMessaging()
  })
}
