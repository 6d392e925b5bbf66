import { expect, test } from 'vitest'
import { CLIENT, type Phone, site } from './site'

const COURSE = '/pages/course/courseDetail/index'

const playsPast = (phone: Phone, seconds: number) =>
  phone.page.waitForFunction(past => document.querySelector('video')!.currentTime > past, seconds)

async function leaveWhilePlaying(phone: Phone) {
  await phone.tap('七天睡眠修复课')
  await phone.tap('2、给白天收个尾')
  await phone.tap('播放')
  await playsPast(phone, 1)
  await phone.tap('返回')
  return Number(phone.requests('/addProjectLocation')[0]?.fields.time)
}

test('a course plays on in the small window, and the return from it resumes the chapter', async () => {
  const phone = await site.open('/pages/course/specialTopic/specialTopicDetail?id=1', { as: CLIENT })
  const left = await leaveWhilePlaying(phone)
  await playsPast(phone, left + 1)

  await phone.page.evaluate(() => document.exitPictureInPicture())
  await phone.reaches(COURSE)
  await phone.page.locator('[aria-current=true]', { hasText: '给白天收个尾' }).waitFor()
  await phone.find('播放').tap()
  await phone.sees('已为您定位至')
  expect(await phone.page.locator('video').count()).toBe(1)
})

test('the small window closes when the course is started again on its page', async () => {
  const phone = await site.open('/pages/course/specialTopic/specialTopicDetail?id=1', { as: CLIENT })
  await playsPast(phone, (await leaveWhilePlaying(phone)) + 1)
  await phone.tap('七天睡眠修复课')
  await phone.page.locator('[aria-current=true]').waitFor()
  await phone.tap('播放')
  await phone.page.locator('body > video').waitFor({ state: 'detached' })
  expect(await phone.page.locator('[data-route$="courseDetail/index"]').count()).toBe(1)
})

test('where the browser refuses the window, the position is saved and nothing plays on', async () => {
  const phone = await site.open('/pages/course/specialTopic/specialTopicDetail?id=1', {
    as: CLIENT,
    before: page => page.addInitScript('HTMLVideoElement.prototype.requestPictureInPicture = () => Promise.reject(Error())'),
  })
  expect(await leaveWhilePlaying(phone)).toBeGreaterThan(1)
  await phone.page.locator('video').waitFor({ state: 'detached' })
})

test('a friend who registers through the invitation earns the inviter the course', async () => {
  const inviter = await site.open('/pages/course/courseDetail/yxpd?open_id=5', {
    as: CLIENT,
    before: page => page.context().grantPermissions(['clipboard-read', 'clipboard-write']),
  })
  await inviter.tap('邀请好友')
  await inviter.tap('微信好友')
  const link = await inviter.page.evaluate(() => navigator.clipboard.readText())

  const friend = await site.open(link.split('#')[1], { stored: { confirm_agreement: 1 } })
  await friend.type('请输入昵称(点击骰子随机生成)', '小满')
  await friend.type('请输入手机号', '13900002222')
  await friend.type('请输入验证码', '888888')
  await Promise.all([
    friend.page.waitForResponse(/user\/register/),
    friend.page.getByRole('button', { name: '注册', exact: true }).tap(),
  ])

  await inviter.page.reload()
  await inviter.sees('用户：小满')
  await inviter.tap('立即免费领取')
  await inviter.sees('已领取')
})
