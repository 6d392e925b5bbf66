import { CLIENT, showPart, type Start } from '@test/app'
import { expect, onTestFinished, test, vi } from 'vitest'
import { h, ref, shallowRef } from 'vue'
import { prase, readJson } from '@/platform/routes'
import { type Share as Sent, social } from '@/platform/social'
import { shareLink } from './links'
import { place, wrap } from './poster'
import { rewardShare, type ShareData } from './share'
import Share from './Share.vue'
import UniPopupShare from './UniPopupShare.vue'
import Upload from './Upload.vue'

const PICKER = '/TUIKit/TUI-Conversation/search/search'
const href = shareLink('/pages/home/school_detail', { id: 3, from_member_id: 1 })
const school = { label: '心理学院', title: '一二三四五六七八九十'.repeat(3), img_src: '/sample/cover/1.svg', href }

async function openSheet(o: Start & { goesOut?: boolean; props?: object } = {}) {
  const seen = { sent: [] as Sent[], events: [] as unknown[], points: [] as number[] }
  const spy = vi.spyOn(social, 'share').mockImplementation(async share => (seen.sent.push(share), o.goesOut ?? true))
  onTestFinished(() => spy.mockRestore())
  const data = shallowRef<ShareData>(school)
  const sheet = ref<InstanceType<typeof Share>>()
  const reward = rewardShare(3, points => seen.points.push(points))
  const onIs_share = (kind: number, shared: boolean) => (seen.events.push([kind, shared]), reward(kind, shared))
  const app = await showPart(() => h(Share, { ref: sheet, set_share_data: data.value, is_type: 999, onIs_share, ...o.props }), o)
  async function tap(text: string) {
    sheet.value!.toggleMask()
    await app.wait()
    await app.tap(text)
  }
  return { app, data, tap, ...seen }
}

test('a link goes to a friend with a short summary, and earns its points once', async () => {
  const { app, data, tap, sent, events, points } = await openSheet({ as: CLIENT })
  await tap('微信好友')
  expect(sent[0]).toMatchObject({
    to: 'weixin',
    scene: 'chat',
    kind: 'link',
    title: '心理学院',
    summary: school.title.slice(0, 20),
  })
  expect(sent[0]!.link).toMatch(/\/index\.html#\/pages\/home\/school_detail\?id=3&from_member_id=1$/)
  await app.wait(800)
  expect([app.toast(), events]).toEqual(['分享成功', [[999, true]]])

  data.value = { label: '另一所', type: 2 }
  await tap('朋友圈')
  expect(sent[1]).toMatchObject({
    scene: 'moments',
    kind: 'picture',
    title: '另一所',
    summary: school.title,
    image: school.img_src,
  })
  expect(points).toEqual([5])
})

test('a failed share is told and earns nothing', async () => {
  const { app, tap, events } = await openSheet({ as: CLIENT, goesOut: false })
  await tap('QQ好友')
  await app.wait(800)
  expect([app.toast(), events]).toEqual(['微信App返回分享失败', [[999, false]]])
  expect(app.requests('/shareTaskIntegral')).toEqual([])
})

test('a share inside the app carries the route, the second time too', async () => {
  const { app, tap } = await openSheet({ as: CLIENT })
  for (let time = 0; time < 2; time++) {
    await tap('Quarnivox')
    expect([app.route(), app.text()]).toEqual([PICKER, expect.stringMatching(/我的朋友\s*苏静宜\s*分享/)])
    expect(prase(readJson<ShareData>(app.query()?.share_data)!.href!)).toBe('/pages/home/school_detail?id=3&from_member_id=1')
    await app.back()
  }
})

test('a visitor signs in before sharing inside the app', async () => {
  const { app, tap, events } = await openSheet()
  await tap('Quarnivox')
  expect(app.toast()).toBe('请登录后进行分享')
  await app.wait(600)
  expect([app.route(), events]).toEqual(['/pages/login/new_login/login', []])
})

test("sharing the poster leaves the page's own record for the next share", async () => {
  const board = {
    views: [
      { type: 'text', text: '邀请您扫码' },
      { type: 'qrcode', text: href, css: { width: 50 } },
    ],
  }
  const { app, tap, sent } = await openSheet({ as: CLIENT, props: { isBill: true, board } })
  await tap('分享海报')
  await app.tap('分享到微信朋友圈')
  await tap('微信好友')
  expect(sent).toMatchObject([
    { kind: 'picture', scene: 'moments', image: expect.stringMatching(/^blob:/) },
    { kind: 'link', title: '心理学院', link: href },
  ])
})

test('the sheet comes back when its poster did not go out', async () => {
  const { app, tap } = await openSheet({ goesOut: false, props: { isBill: true, board: { width: 100 } } })
  await tap('分享海报')
  await app.tap('分享到微信好友')
  await app.wait(1000)
  expect([app.toast(), app.text()]).toEqual(['微信App返回分享失败', expect.stringContaining('保存海报')])
})

test('a poster that could not be drawn is not saved as a blank picture', async () => {
  const board = { views: [{ type: 'image', src: 'http://localhost/sample/cover/1.svg' }] }
  const { app, tap } = await openSheet({ mood: 'offline', props: { isBill: true, board } })
  await tap('保存海报')
  expect([app.toast(), app.busy()]).toEqual(['海报生成失败，请重试', false])
})

test.each([
  [{ left: '50%', top: 10, transform: 'translate(-50%,0)' }, [140, 30]],
  [{ right: 20, top: '50%' }, [250, 220]],
  [{}, [10, 20]],
])('a poster node with %j stands at %j', (css, at) => {
  const { x, y } = place(css, { width: 40, height: 40 }, { x: 10, y: 20, width: 300, height: 400 })
  expect([x, y]).toEqual(at)
})

test('poster text breaks at its width, and ends in an ellipsis at its height', () => {
  const fits = (line: string) => [...line].length <= 3
  expect(wrap('慢慢来🌱\n快', fits)).toEqual(['慢慢来', '🌱', '快'])
  expect(wrap('一二三四五六七', fits, 2)).toEqual(['一二三', '四五…'])
})

test('the compact popup reports the target with the subject and closes', async () => {
  const popup = ref<InstanceType<typeof UniPopupShare>>()
  const chosen: unknown[] = []
  const app = await showPart(() =>
    h(UniPopupShare, { ref: popup, type: 2, onSelect: ({ value }, type) => chosen.push(value, type) }),
  )
  popup.value!.open()
  await app.wait()
  await app.tap('Quarnivox')
  expect([chosen, app.text()]).toEqual([[3, 2], expect.not.stringContaining('分享到')])
})

test('inside WeChat the open-app button is signed; a failed launch offers the download', async () => {
  const agent = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Mozilla/5.0 MicroMessenger/8.0')
  onTestFinished(() => agent.mockRestore())
  const configured: object[] = []
  vi.stubGlobal('wx', { config: (options: object) => configured.push(options) })
  const app = await showPart(() => h(Upload, { extinfoStrTwo: '#/pages/home/index' }))
  expect(configured).toMatchObject([{ signature: expect.any(String), openTagList: ['wx-open-launch-app'] }])

  const [tag] = app.all('#launch-btn')
  expect(tag!.getAttribute('extinfo')).toBe('#/pages/home/index')
  tag!.dispatchEvent(new Event('error'))
  await app.wait()
  await app.tap('确定')
  expect([app.route(), app.text()]).toEqual(['/pages/appDownload/index', expect.stringContaining('Android版免费下载')])
})
