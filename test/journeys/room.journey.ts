import { expect, test } from 'vitest'
import { CLIENT, COUNSELLOR, site } from './site'
import { arrived, hears, openDevices, withDevices } from './talking'

const LIST = '/pages/trtcMeeting/chatList'

test('two browsers hold a consultation with sound and picture', async () => {
  const client = await site.open(LIST, { as: CLIENT, before: withDevices })
  const counsellor = await site.open(LIST, { as: COUNSELLOR, before: withDevices })
  await client.tap('35分钟')
  await client.sees('等待时长：')
  await counsellor.tap('35分钟')
  for (const phone of [client, counsellor]) await expect.poll(() => hears(phone)).toBe(true)

  await counsellor.tap('开启视频')
  await expect.poll(async () => (await arrived(client)).frames).toBeGreaterThan(5)
  const playedTo = () => client.page.locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth && video.currentTime)
  await expect.poll(playedTo).toBeGreaterThan(await playedTo())

  await counsellor.tap('静音')
  await expect.poll(() => hears(client)).toBe(false)

  await counsellor.tap('挂断')
  await counsellor.tap('退出咨询室')
  for (const phone of [client, counsellor]) {
    await phone.reaches(LIST)
    expect(await openDevices(phone)).toEqual([])
  }
})
