import { startApp } from '@test/app'
import { expect, test } from 'vitest'
import { readJson } from '@/platform/routes'

const ZONE = '/pages/home/MeditationZone/MeditationZone'
const answering = (reply: object) => ({ replies: { '/Muse/getMuseList': reply } })

test('the whole item reaches the player', async () => {
  const item = { id: 7, muse_title: '雨 & 风 100%?', muse_img: '', muse_music: '/a.wav?x=1&y=2', length: 96 }
  const app = await startApp(ZONE, {}, answering({ code: 0, count: 1, data: [item] }))
  await app.tap(item.muse_title)
  expect([app.text(), readJson(app.query()?.muse_info)]).toEqual([expect.stringContaining('雨 & 风 100%?'), item])
})

test('code 0 is the success, and code 1 a refusal', async () => {
  const app = await startApp(ZONE)
  await app.scrollToEnd()
  expect(app.all('article')).toHaveLength(12)
  app.reply('/Muse/getMuseList', { code: 1, msg: '专区维护中', count: 0, data: [] })
  await app.pullDown()
  expect([app.toast(), app.all('article').length]).toEqual(['专区维护中', 12])
})

test('a column entry leads where it says, or says that it leads nowhere', async () => {
  const entries = { 外链: 'https://example.com', 冥想: ZONE }
  const response_data = Object.entries(entries).map(([column_title, column_url]) => ({ column_title, column_url }))
  const app = await startApp('/pages/home/more-mony/more', {}, { replies: { '/getColumnList': { response_data } } })
  await app.tap('外链')
  expect(app.toast()).toBe('该内容暂时无法打开')
  await app.tap('冥想')
  expect(app.routes()).toEqual(['/pages/home/more-mony/more', ZONE])
})
