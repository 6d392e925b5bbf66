import { roomByNumber } from '@server/world/live/lives'
import { voucherById, vouchersOf } from '@server/world/live/vouchers'
import { type App } from '@test/app'
import { atDesk, CONSOLE_ROOM, onAir } from '@test/desk'
import { groupOf } from '@test/live'
import { expect, test, vi } from 'vitest'
import type { MessageKind } from '@/features/live/group/protocol'
import { APP_VIEWER } from '@/features/live/room/hosts'

const sent = (app: App, path: string) => app.requests(path).map(request => request.fields)
const room = () => roomByNumber(CONSOLE_ROOM)!

/** The client's end of the room's group: what is heard of one kind. */
async function viewerHears(kind: MessageKind) {
  const group = await groupOf(1, 3, APP_VIEWER, room())
  const heard = vi.fn()
  group.hear(kind, heard)
  group.listen()
  await group.join()
  group.openGate()
  return heard
}

test('Enter sends a line once, Ctrl+Enter breaks it, and blanks are no line', async () => {
  const app = await onAir()
  const input = app.find('请输入内容') as HTMLTextAreaElement
  const press = async (o: KeyboardEventInit = {}) => {
    input.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true, ...o }))
    await app.wait()
  }
  await app.type('请输入内容', '  ')
  await press()
  await app.type('请输入内容', '第一行')
  input.setSelectionRange(3, 3)
  await press({ ctrlKey: true })
  expect(input.value).toBe('第一行\n')
  await press()
  expect([sent(app, 'getServices'), input.value]).toMatchObject([[{ content: '第一行\n', cmd: 'anchor' }], ''])
  expect(app.all('.said').map(row => row.textContent)).toEqual([expect.stringContaining('讲师陈知远第一行')])
  for (let times = 0; times < 2; times++) await app.tap('陈知远')
  expect(input.value).toBe('回复 @陈知远: ')
})

test('members are found, muted and appointed, and invited only to a live that runs', async () => {
  const app = await atDesk()
  await groupOf(1, 3, APP_VIEWER, room()).then(group => group.join())
  await app.tap('学员管理')
  for (const [button, told] of [
    ['邀请连麦', '请先开启直播'],
    ['禁言', undefined],
    ['设置管理', undefined],
  ]) {
    await app.tap(button!)
    if (told) expect(app.toast()).toBe(told)
  }
  expect([room().mutes.has(1), room().admins.has(1), app.text()]).toEqual([true, true, expect.stringMatching(/解除.*取消管理/)])
  // An administrator lifts the mute from elsewhere.
  room().mutes.delete(1)
  await app.wait(12_000)
  expect(app.text()).toContain('禁言')
  await app.type('请输入学员姓名', '谁也不是')
  await app.tap('搜索')
  expect([sent(app, 'visitorList').at(-1)?.keywords, app.text()]).toEqual(['谁也不是', expect.stringContaining('没有找到学员')])
})

test('what is explained stands before the viewers; what is off the shelf can not be', async () => {
  const app = await onAir()
  const heard = await viewerHears('Prexain')
  await app.tap('商品管理')
  await app.tap('讲解')
  expect([app.toast(), heard.mock.calls]).toMatchObject(['讲解成功', [[{ type: '6' }]]])
  await app.tap('小店咨询')
  await app.tap('下架')
  expect([app.toast(), app.text().includes('讲解')]).toEqual(['下架成功', false])
  await app.tap('平台商品')
  await app.wait(900)
  await app.tap('结束讲解')
  expect([app.toast(), heard.mock.lastCall]).toMatchObject(['结束讲解成功', [{ id: 0 }]])
})

test('as many coupons are given out as the anchor says, and no more than there are', async () => {
  const app = await onAir()
  const heard = await viewerHears('coupons')
  const [voucher] = vouchersOf(room())
  await app.tap('优惠券管理')
  for (const [count, told] of [
    ['0', '请输入发放张数'],
    ['51', '剩余50张'],
    ['2', '发放成功'],
    ['49', '剩余48张'],
  ]) {
    await app.type('线下工作坊代金券的张数', count!)
    await app.tap('发放代金券', 0)
    expect(app.toast()).toBe(told)
  }
  expect([sent(app, 'GiveVouchers'), heard.mock.calls.length, voucherById(voucher!.id)!.offered]).toMatchObject([
    [{ num: '2' }],
    1,
    2,
  ])
})
