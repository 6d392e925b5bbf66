import { expect, test } from 'vitest'
import { ANCHOR, CLIENT, COUNSELLOR, FACE_CHECK_DUE, site } from './site'

test('a course is won by three friends who each cut its price', async () => {
  const owner = await site.open('/pages/new_class/index', { as: CLIENT })
  await owner.tap('砍价专区')
  await owner.page.locator('li', { hasText: '身体扫描练习' }).getByText('立即参与').tap()
  await owner.sees('参与成功')
  await owner.reaches('/pages/min/poster/Bargain-price/Bargain-price')

  for (const as of [COUNSELLOR, ANCHOR, FACE_CHECK_DUE]) {
    const friend = await site.open('/pages/min/poster/Bargain-price/Bargain-price?open_id=37&from_member_id=1&hdf=9', { as })
    await friend.tap('帮好友砍一刀')
    await friend.sees('砍价成功')
    await friend.sees('立即参加活动')
    if (as !== COUNSELLOR) continue
    for (const text of ['关闭', '帮好友砍一刀', '帮好友砍一刀']) await friend.tap(text)
    await friend.sees('您已帮好友砍过一刀')
  }
  await owner.sees('恭喜已获得课程')
  for (const text of ['身体扫描练习', '2、看见自己的模式']) await owner.tap(text)
  await expect.poll(() => owner.page.locator('.page.top video').getAttribute('src')).toContain('3702')
})

test('a given course leaves the stock and reaches its receiver, who hears of it', async () => {
  const receiver = await site.open('/pages/min/poster/courseGifts/courseGifts?isliwu=1', { as: CLIENT })
  await receiver.sees('还没有收到礼物')

  const giver = await site.open('/pages/min/wo-gift/wo-gift', { as: ANCHOR })
  await giver.tap('课程赠送')
  await giver.tap('赠送')
  await giver.type('请输入手机号码', CLIENT)
  await giver.sees('林晓')
  await giver.tap('赠送')
  await giver.sees('赠送成功，课程已送达林晓。')
  await giver.tap('确定')
  await giver.sees('可赠送4')
  await giver.tap('赠送记录', 0)
  await giver.sees('接收人：林晓')

  await receiver.sees('赠送人：陈知远')
  for (const text of ['催眠入门十二讲', '2、看见自己的模式']) await receiver.tap(text)
  await expect.poll(() => receiver.page.locator('.page.top video').getAttribute('src')).toContain('202')
})
