import { expect, test } from 'vitest'
import { scanPoster } from './posters'
import { CLIENT, COUNSELLOR, type Phone, site } from './site'

test('an article’s markup runs nothing', async () => {
  const info = '<p>正文</p><img src="/static/logo.svg" onload="document.title=1" onerror="document.title=1">'
  const phone = await site.open('/pages/home/article/article-item-new?ids=1', {
    as: CLIENT,
    before: page => page.route('**/article_info', route => route.fulfill({ json: { code: 1, response_data: { id: 1, info } } })),
  })
  await phone.sees('正文')
  expect(await phone.page.locator('.rich-text img').evaluate(picture => picture.getAttributeNames())).toEqual([
    'src',
    'loading',
    'alt',
  ])
})

test('the code on a copy’s poster opens the copy for a visitor', async () => {
  const forwarder = await site.open('/pages/home/article/article-item-new?ids=2&type=edit', { as: COUNSELLOR })
  await forwarder.tap('立即发布')
  const link = await scanPoster(forwarder, '保存海报')
  const visitor = await site.open(link.slice(link.indexOf('#') + 1))
  await visitor.sees('原创作者：陈知远')
  await visitor.sees('情绪与压力咨询师')
})

test('a draft is published, and its poster’s code leads readers to it and its link', async () => {
  const author = await site.open('/pages/min/yisuse/components/writeArticlelist', { as: COUNSELLOR })
  await author.tap('编辑', 0)
  await author.tap('链接')
  await author.type('请输入链接内容...', '屏蔽设置 <b>x</b>')
  await author.type('请输入链接...', '/pages/min/shield/shield')
  await author.tap('发布')
  const link = await scanPoster(author, '保存海报')
  const reader = await site.open(link.slice(link.indexOf('#') + 1), { as: CLIENT })
  await reader.tap('屏蔽设置 <b>x</b>')
  await reader.reaches('/pages/min/shield/shield')
})

test('a short video starts by itself, and stops at a tap', async () => {
  const phone = await site.open('/pages/feiApp/feiApp?video_id=201')
  const video = phone.page.locator('video')
  await expect.poll(() => video.evaluate((element: HTMLVideoElement) => element.currentTime)).toBeGreaterThan(0)
  if (await phone.find('开启声音').count()) await phone.tap('开启声音')
  await phone.tap('暂停')
  expect(await video.evaluate((element: HTMLVideoElement) => [element.paused, element.muted])).toEqual([true, false])
})

async function choose({ page, tap, settle }: Phone, button: string, name: string, mimeType: string, sample: string) {
  const buffer = Buffer.from(await (await fetch(site.url + sample)).arrayBuffer())
  const chooser = page.waitForEvent('filechooser')
  await tap(button)
  await (await chooser).setFiles({ name, mimeType, buffer })
  await settle()
}

test('a video work gets an upright cover, and waits for its review', async () => {
  const creator = await site.open('/pages/min/yisuse/isuse', { as: COUNSELLOR })
  await choose(creator, '发布视频', 'sea.mp4', 'video/mp4', '/sample/video/1.webm')
  await creator.page.locator('.page.top video').waitFor()
  await choose(creator, '添加封面', 'sea.png', 'image/png', '/static/icon-512.png')
  await creator.tap('确定')
  const cover = creator.page.locator('.picture-grid img').first()
  await expect.poll(() => cover.evaluate((img: HTMLImageElement) => [img.naturalWidth, img.naturalHeight])).toEqual([702, 1032])
  await creator.type('添加标题...', '夜里的海')
  await creator.type('请输入描述...', '三分钟，陪你慢慢呼吸。')
  await creator.tap('发布')
  await expect.poll(async () => (await fetch(`${site.url}/local/review`)).text()).toContain('夜里的海')
})
