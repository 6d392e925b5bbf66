import { expect, test } from 'vitest'
import { CLIENT, type Phone, site } from './site'
import { movingPictures, withDevices } from './talking'

const ROOM = '/pages/live_broadcast/trtcLiveRoom/trtcLiveRoom'
const RECORD = encodeURIComponent(JSON.stringify({ backcloth: '/static/avatar.svg' }))

async function onAir(memberId: number) {
  const address = `${ROOM}?type=3&roomId=LiveRoom${10_000_000 + memberId}&data=${RECORD}`
  const anchor = await site.open(address, { as: String(13_800_000_000 + memberId), before: withDevices })
  await anchor.tap('开始视频直播')
  // Once the page has reported its figures for the first time, it listens to invitations.
  await expect.poll(() => anchor.requests('updateRoomData').length).toBeGreaterThan(0)
  return anchor
}

async function allSee(pictures: number, ...phones: Phone[]) {
  for (const phone of phones) await expect.poll(() => movingPictures(phone)).toBe(pictures)
}

test('two anchors show side by side in both rooms, until one of them ends it', async () => {
  const [inviter, invitee] = await Promise.all([onAir(3), onAir(2)])
  await inviter.tap('主播连麦')
  await inviter.tap('邀请')
  await invitee.tap('接受')
  await allSee(2, inviter, invitee)

  const viewer = await site.open(`${ROOM}?type=2&roomId=LiveRoom10000002&member_id=2`, { as: CLIENT })
  await allSee(2, viewer)

  await inviter.tap('连线中')
  await inviter.tap('结束')
  await allSee(1, inviter, invitee, viewer)
})
