import { quietly } from '@/core/answers'
import { useImConversation, useImGlobal, useImGroup, useImUser } from '@/core/imStore'
import { logoutOfMessaging, updateMyProfile } from '@/core/messaging'
import { currentMember, signedInElsewhere } from '@/core/session'
import { same } from '@/platform/basics'
import { events } from '@/platform/events'
import { hideLoading } from '@/platform/feedback'
import { im, ImCode } from '@/platform/im'
import { storage } from '@/platform/storage'

const UNTOLD_ERRORS: number[] = [0, ImCode.lineDown, ImCode.passingTrouble]

/** Keeps the store and the login in step with what the messaging client says. */
export function followImEvents() {
  const global = useImGlobal()
  const user = useImUser()

  function ready() {
    const member = currentMember()
    hideLoading()
    if (member && same(member.id, im.userId)) void updateMyProfile(member)
    void quietly(im.profiles([im.userId]).then(([profile]) => profile && user.updateMyInfo(profile)))
    void quietly(im.blocked().then(user.setBlacklist))
    global.setSdkReady(true)
  }

  function loginEnded() {
    useImGroup().resetGroup()
    user.resetUser()
    useImConversation().resetCurrentConversation()
    logoutOfMessaging()
  }

  im.on('ready', ready)
  // A page may have logged in before the app object's code arrived.
  if (im.ready) ready()
  im.on('notReady', () => global.setSdkReady(false))
  im.on('error', ({ code, message }) => {
    if (message && !UNTOLD_ERRORS.includes(code)) global.showToast({ title: message, duration: 2000 })
  })
  im.on('kickedOut', () => same(storage.get('ishasLogin'), 1) && signedInElsewhere())

  events.on('login_ended', loginEnded)
}
