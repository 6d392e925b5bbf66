import { handout } from '@server/samples/media'
import { roomByNumber } from '@server/world/live/lives'
import { ask } from '@test/asking'
import { atDesk, CONSOLE_ROOM } from '@test/desk'
import { groupOf } from '@test/live'
import { file, phone } from '@test/phone'
import { expect, test, vi } from 'vitest'
import { APP_VIEWER } from '@/features/live/room/hosts'
import { setCourseware } from '@/features/live/scheduled/api'

const MB = 2 ** 20
const documents = () => roomByNumber(CONSOLE_ROOM)!.documents!

async function atSlides() {
  const app = await atDesk()
  const viewer = await groupOf(1, 3, APP_VIEWER, roomByNumber(CONSOLE_ROOM)!)
  const shown: number[][] = []
  viewer.hear('Previewppt', ({ courseware, slide }) => shown.push([courseware, slide]))
  viewer.listen()
  await viewer.join()
  viewer.openGate()
  await app.tap('画板')
  return { app, shown }
}

/** It takes real time. */
const CONVERSION = { timeout: 20_000 }

test('the viewers see each slide that the anchor turns to, and nothing beyond the ends', async () => {
  const { app, shown } = await atSlides()
  await app.tap('上一页')
  expect(app.toast()).toBe('已是第一页')
  for (const control of ['下一页', '3/3', '3/3', '下一页']) await app.tap(control)
  expect([app.toast(), shown]).toEqual([
    '已是最后一页',
    [
      [0, 1],
      [0, 2],
      [0, 2],
    ],
  ])
  // The other file has only two.
  await app.tap('放松引导词.pdf')
  expect([shown.at(-1), app.all('[aria-current=true]')[0]?.textContent]).toEqual([[1, 1], '2/2'])
})

test('a file that is put away is not chosen by it', async () => {
  const { app, shown } = await atSlides()
  await app.tap('取消使用放松引导词.pdf')
  expect([app.toast(), documents().map(({ inUse }) => inUse), shown]).toEqual(['取消使用课件', [true, false], [[0, 0]]])
  await app.tap('课件')
  await app.tap('使用')
  await app.tap('删除', 0)
  expect(app.text()).toContain('确定要删除课件 "睡眠卫生.pdf"吗')
  await app.tap('确定')
  expect([app.toast(), documents().length]).toEqual(['已删除课件', 1])
})

test('a file that is deleted while it is converted is gone afterwards', async () => {
  const { app } = await atSlides()
  const before = documents().length
  let convert = () => {}
  const held = new Promise<void>(resolve => (convert = resolve))
  app.reply('/Courseware/courseware', async fields => (await held, ask(3, setCourseware, fields)))
  await app.tap('新增课件')
  phone.willChoose(file('呼吸.pdf', 'application/pdf', String(handout(1))))
  await app.tap('上传课件')
  await vi.waitFor(async () => (await app.wait(100), app.find('转码中')), CONVERSION)
  for (const text of ['删除', '确定']) await app.tap(text)
  expect(app.text()).not.toContain('转码中')
  convert()
  await vi.waitFor(async () => {
    await app.wait(100)
    expect([app.toast(), documents().length]).toEqual(['已删除课件', before])
  }, CONVERSION)
})

test('a PDF is converted and listed; one that is too large is not sent', async () => {
  const { app } = await atSlides()
  await app.tap('新增课件')
  phone.willChoose(new File([new Uint8Array(30 * MB + 1)], 'large.pdf'))
  await app.tap('上传课件')
  expect([app.toast(), app.requests('/file/upload')]).toEqual(['文件限制30MB以内', []])

  phone.willChoose(file('呼吸.pdf', 'application/pdf', String(handout(1))))
  await app.tap('上传课件')
  await vi.waitFor(async () => {
    await app.wait(100)
    expect(documents()[0]).toMatchObject({ title: '呼吸', slides: [expect.stringContaining('/files/')] })
  }, CONVERSION)
  await app.wait()
  expect(app.all('.popup tr')[1]?.textContent).toMatch(/呼吸.*完成.*使用/)
})
