import { showPart } from '@test/app'
import { phone } from '@test/phone'
import { expect, test } from 'vitest'
import { h } from 'vue'
import type { Verdict } from '@/platform/permissions'
import { checkPermissionRecord } from './callChecks'
import { permitted } from './permitted'

const CARD = 'Quarnivox对相机/摄像头权限申请说明'
const blank = (device = 'android') => showPart(() => h('p', '页面'), { search: { device } })

test.for(['granted', 'refused'] as const)('the card stands while the system asks, and goes when it is %s', async verdict => {
  const app = await blank()
  let answer = (_: Verdict) => {}
  phone.permissions.camera = new Promise(done => (answer = done))
  const asked = permitted('CAMERA')
  await app.wait()
  expect(app.text()).toContain(CARD)
  answer(verdict)
  await app.wait()
  expect(app.all('[role=alert], [role=alertdialog]')).toEqual([])
  expect(await asked).toBe(verdict === 'granted')
})

test('a tap hides the card only: the answer still counts', async () => {
  const app = await blank()
  let answer = (_: Verdict) => {}
  phone.permissions.camera = new Promise(done => (answer = done))
  const asked = permitted('CAMERA')
  await app.wait()
  await app.tap(CARD)
  await app.wait(300)
  expect(app.text()).not.toContain(CARD)
  answer('granted')
  expect(await asked).toBe(true)
})

test.for([
  ['android', 0, '取消', false],
  ['android', '9', '取消', true],
  ['android', 9, '去设置', false],
  ['ios', 9, '取消', false],
] as const)('refused for good on %s with isType %s: "%s" lets the page go on: %s', async ([device, isType, button, goesOn]) => {
  const app = await blank(device)
  phone.permissions.camera = 'blocked'
  const asked = permitted('CAMERA', { isType })
  await app.wait()
  expect(app.text()).toContain('温馨提示Quarnivox还没有相机/摄像头该权限，立即去设置开启？')
  await app.tap(button)
  expect(await asked).toBe(goesOn)
  expect(app.text().includes('请手动打开系统设置开启权限')).toBe(button === '去设置')
})

test.for([
  ['ACCESS_FINE_LOCATION', true],
  ['RECORD_AUDIO', false],
  ['READ_PHONE_STATE', false],
] as const)('on iOS, never asked before, %s counts as granted: %s', async ([key, granted]) => {
  const app = await blank('ios')
  Object.assign(phone.permissions, { location: 'agrees', microphone: 'agrees' })
  const asked = permitted(key)
  await app.wait()
  if (!granted) await app.tap('取消')
  expect(await asked).toBe(granted)
})

test('a chain ends at its first refusal', async () => {
  await blank()
  Object.assign(phone.permissions, { microphone: 'refused', camera: 'agrees' })
  expect(await permitted(['RECORD_AUDIO', 'CAMERA'])).toBe(false)
  expect(phone.permissions.camera).toBe('agrees')
})

test.for([
  ['granted', 'granted', 1, []],
  ['granted', 'refused', 1, ['需要相机权限取消设置']],
  ['granted', 'off', 1, ['系统相机已关闭确定']],
  ['off', 'refused', 2, ['系统麦克风已关闭确定']],
  ['refused', 'refused', 0, ['需要麦克风权限取消设置']],
] as const)('before a call, microphone %s and camera %s', async ([microphone, camera, result, questions]) => {
  const app = await blank()
  Object.assign(phone.permissions, { microphone, camera })
  expect(await checkPermissionRecord()).toBe(result)
  await app.wait()
  expect(app.all('[role=alertdialog]').map(box => box.textContent)).toEqual(questions)
})
