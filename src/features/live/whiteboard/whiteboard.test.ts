import { handout } from '@server/samples/media'
import type { App } from '@test/app'
import { atDesk } from '@test/desk'
import { file, phone } from '@test/phone'
import { expect, test, vi } from 'vitest'

async function draw(app: App) {
  await app.tap('直线')
  const canvas = app.all('.whiteboard canvas').at(-1)!
  for (const [type, at] of [
    ['pointerdown', 0],
    ['pointermove', 300],
    ['pointerup', 300],
  ] as const)
    canvas.dispatchEvent(new PointerEvent(type, { pointerId: 1, button: 0, clientX: at, clientY: at, bubbles: true }))
  await app.wait()
}

const canUndo = (app: App) => !(app.find('撤销').closest('button') as HTMLButtonElement).disabled

/** It takes real time. */
const CONVERSION = { timeout: 20_000 }

test('what is drawn is asked about before it goes, and is there again when the board is', async () => {
  const app = await atDesk()
  await draw(app)
  expect(canUndo(app)).toBe(true)
  for (let times = 0; times < 2; times++) await app.tap('画板')
  expect([app.toast(), canUndo(app)]).toEqual(['白板加载完成', false])
  await app.tap('删除白板')
  expect(app.text()).toContain('确定要删除当前白板页面吗？')
  await app.tap('取消')
  await app.tap('清空白板')
  await app.tap('确定')
  expect([app.toast(), canUndo(app)]).toEqual(['清空成功', true])
})

test('a board whose record can not be had says so, and opens with the next try', async () => {
  const app = await atDesk({ replies: { '/local/whiteboard': 'offline' } })
  expect(app.text()).toContain('白板加载失败')
  app.reply('/local/whiteboard', 'normal')
  await app.tap('重试')
  expect([app.toast(), app.text().includes('白板加载失败')]).toEqual(['白板加载完成', false])
})

test('a PDF becomes pages of the board; what can not be converted says so', async () => {
  const app = await atDesk()
  await app.tap('课件管理')
  for (const [name, status] of [
    ['讲义.docx', '转码失败'],
    ['讲义.pdf', '转码完成'],
  ] as const) {
    phone.willChoose(file(name, '', String(handout(1))))
    await app.tap('上传课件')
    await vi.waitFor(async () => {
      await app.wait(2000)
      expect(app.all('.popup tr')[1]?.textContent).toContain(name)
      expect(app.all('.popup tr')[1]?.textContent).toContain(status)
    }, CONVERSION)
  }
  await app.tap('使用')
  expect([app.toast(), app.all('.strip li').length]).toEqual(['课件已添加到白板', 2])
  await app.tap('下一页')
  expect(app.toast()).toBe('已经是最后一页')
  await app.tap('课件管理')
  await app.tap('使用')
  expect([app.toast(), app.all('.strip li').length]).toEqual(['已切换到课件', 2])
})
