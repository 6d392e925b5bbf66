import { expect, test } from 'vitest'
import { atDesk } from './desk'
import { site } from './site'
import { movingPictures, openDevices, withDevices } from './talking'

const LINK =
  '/pages/live_broadcast/pc_livePlayer/h5_livePlayer?roomId=60010007&member_id=0&appointment_id=9707&HostID=3&share_id=0'

test('a shared link leads through the sign-in to a live that has yet to begin; its viewer joins in, and sees it end', async () => {
  const viewer = await site.open(LINK, { before: withDevices })
  await viewer.reaches('/pages/login/new_login/login')
  await viewer.tap('验证码登录')
  await viewer.type('请输入手机号', '13800000001')
  await viewer.type('请输入验证码', '888888')
  await viewer.tap('登录')
  await viewer.sees('距开播还有')

  const anchor = await atDesk()
  for (const control of ['开始直播', '确定']) await anchor.tap(control)
  await anchor.sees('关闭直播')
  await expect.poll(() => movingPictures(viewer)).toBe(1)
  expect(await openDevices(viewer)).toEqual([])

  for (const control of ['连麦', '确定']) await viewer.tap(control)
  await anchor.tap('连麦排队')
  await anchor.tap('接听')
  await expect.poll(() => movingPictures(viewer)).toBe(2)
  await viewer.tap('林晓')
  await viewer.tap('断开连线')
  await expect.poll(() => openDevices(viewer)).toEqual([])

  await anchor.tap('关闭直播')
  await anchor.tap('确定')
  await viewer.reaches('/pages/live/liveDetail/index')
})
