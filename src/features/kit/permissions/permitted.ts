import type { Numeric } from '@/core/endpoints'
import { same } from '@/platform/basics'
import { device } from '@/platform/device'
import { modal } from '@/platform/feedback'
import { overlay } from '@/platform/overlays'
import { askPermission, openSettings, permissionState } from '@/platform/permissions'
import { authList, type PermissionKey } from './authList'
import Explanation from './Explanation.vue'

export type { PermissionKey }

/** The `isType` with which a cancelled settings question lets the page go on. */
const OPTIONAL = 9

async function offerSettings(key: PermissionKey) {
  const text = `Quarnivox还没有${authList[key].info}该权限，立即去设置开启？`
  const answer = await modal({ title: '温馨提示', text, ok: '去设置', okColor: '#000', cancelColor: '#666' })
  if (answer === 'ok') openSettings()
  return answer
}

async function onAndroid(key: PermissionKey, optional: boolean) {
  const { permission, title, content } = authList[key]
  const state = await permissionState(permission)
  const asking = askPermission(permission)
  if (state === 'prompt') void overlay(Explanation, { title, content, until: asking })
  const verdict = await asking
  if (verdict === 'granted' || verdict === 'refused') return verdict === 'granted'
  return (await offerSettings(key)) !== 'ok' && optional
}

/** Only looks the permission up: iOS asks by itself when a thing is first used. */
async function onIos(key: PermissionKey) {
  const { permission } = authList[key]
  const state = await permissionState(permission)
  const known = permission !== 'calendar' && permission !== 'device'
  if (known && (permission === 'location' ? state !== 'denied' : state === 'granted')) return true
  await offerSettings(key)
  return false
}

/** Explains and asks for each key in turn, up to the first refusal. True: the page may go on. */
export async function permitted(keys: PermissionKey | PermissionKey[], { isType }: { isType?: Numeric } = {}) {
  for (const key of [keys].flat()) {
    if (!(await (device.platform === 'ios' ? onIos(key) : onAndroid(key, same(isType, OPTIONAL))))) return false
  }
  return true
}

/** For most pages: asks on Android only, and on iOS lets the page go on. */
export const permittedOnAndroid: typeof permitted = async (keys, o) => device.platform === 'ios' || permitted(keys, o)
