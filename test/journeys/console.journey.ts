import { expect, test } from 'vitest'
import { atDesk } from './desk'
import { CLIENT, type Phone, site } from './site'
import { hasHeard, hears, movingPictures, openDevices, withDevices } from './talking'

const VIEWER = '/pages/live_broadcast/pc_livePlayer/app_beginshow?roomId=60010007&member_id=0&appointment_id=9707&HostID=3'

const pictures = (phone: Phone) => expect.poll(() => movingPictures(phone))

test('an anchor at a computer is seen and heard by who waited, takes them on the microphone, and ends the live', async () => {
  const anchor = await atDesk()
  const client = await site.open(VIEWER, { as: CLIENT, before: withDevices })
  await client.sees('距开播还有:')
  for (const control of ['开始直播', '确定']) await anchor.tap(control)
  await anchor.sees('关闭直播')
  await pictures(client).toBe(1)
  await client.tap('聊天')
  await expect.poll(() => hasHeard(client)).toBe(true)

  await anchor.tap('麦克风')
  await anchor.page.locator('[type=range]').first().fill('100')
  await client.page.waitForTimeout(500)
  expect(await hears(client)).toBe(false)
  await anchor.tap('麦克风')

  await client.tap('连麦')
  await anchor.tap('连麦排队')
  await anchor.tap('接听')
  await client.sees('主播已接受')
  await expect.poll(() => hasHeard(anchor)).toBe(true)

  await anchor.tap('关闭直播')
  await anchor.tap('确定')
  await client.sees('直播已关闭')
  for (const phone of [anchor, client]) await expect.poll(() => openDevices(phone)).toEqual([])
})
