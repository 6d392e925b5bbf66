import { NOW, showPart } from '@test/app'
import { place } from '@test/widget'
import { describe, expect, test, vi } from 'vitest'
import { defineComponent, h, toHandlers } from 'vue'
import Carousel from './Carousel.vue'
import Countdown from './Countdown.vue'
import CPopupPassword from './CPopupPassword.vue'
import FilterMenu from './FilterMenu.vue'
import { useLongPress } from './longPress'
import MovableRefresh from './MovableRefresh.vue'
import MSearch from './MSearch.vue'
import PersonRow from './PersonRow.vue'
import SingleTag from './SingleTag.vue'
import Together from './Together.vue'

test('parts that load apart come in together, and one of them is waited for only so long', async () => {
  const [banners, list] = [{ state: 'loading' }, { state: 'new' }]
  const { app, props } = await place(Together, { parts: [banners, list] })
  const waits = () => app.all('[role=progressbar]').length > 0
  props.parts = [{ state: 'ready' }, list]
  await app.wait(1900)
  expect(waits()).toBe(true)
  await app.wait(200)
  expect(waits()).toBe(false)

  const other = await place(Together, { parts: [banners, list] })
  other.props.parts = [{ state: 'failed' }, { state: 'more' }]
  await other.app.wait(0)
  expect(waits()).toBe(false)
  other.props.parts = [banners, list]
  await other.app.wait(0)
  expect(waits(), 'what is there stays while it is read again').toBe(false)
})

describe('countdown', () => {
  test.each([
    [180_000 - 5, '02分59秒'],
    [((24 * 60 + 5) * 60 + 9) * 1000, '01天05分09秒'],
    [101 * 86_400_000 + 3_600_000, '101天01时00秒'],
    [-5000, '00秒'],
  ])('%i ms read %s', async (left, text) => {
    const { widgetText } = await place(Countdown, { endTime: NOW + left })
    expect(widgetText()).toBe(text)
  })

  test('ends on time though the timers dozed in a hidden tab, and only once', async () => {
    const { app, heard, widgetText } = await place(Countdown, { endTime: NOW + 180_000 }, ['tiend'])
    await app.hide()
    vi.setSystemTime(NOW + 178_000)
    await app.hide(false)
    expect([widgetText(), heard]).toEqual(['02秒', []])
    await app.wait(2100)
    expect([widgetText(), heard]).toEqual(['00秒', [['tiend', true]]])
    await app.hide()
    await app.hide(false)
    await app.wait(3000)
    expect(heard).toHaveLength(1)
  })

  test('a new end takes over from the old one', async () => {
    const { app, props, heard, widgetText } = await place(Countdown, { endTime: NOW + 2000 }, ['tiend'])
    props.endTime = NOW + 10_500
    await app.wait(5000)
    expect([widgetText(), heard]).toEqual(['05秒', []])
  })
})

test('a carousel goes round, rests while its page is hidden, and survives a shorter list', async () => {
  const slide = { default: ({ item }: { item: string }) => item }
  const { app, props, widgetText } = await place(
    Carousel,
    { items: ['甲', '乙', '丙'], interval: 1000, circular: true },
    [],
    slide,
  )
  await app.wait(4000)
  expect(widgetText()).toBe('乙')
  await app.hide()
  await app.wait(1000)
  await app.hide(false)
  expect(widgetText()).toBe('乙')
  props.items = ['丁']
  await app.wait(2000)
  expect(widgetText()).toBe('丁')
})

test('a filter counts only once it is confirmed, and 重置 clears its own panel alone', async () => {
  const options = (...names: string[]) => names.map((name, index) => ({ name, value: index + 1 }))
  const entries = [
    { title: '排序', look: 'list', groups: [{ key: 'order', none: 1, options: options('综合排序', '销量优先') }] },
    { title: '类型', look: 'chips', groups: [{ key: 'kind', options: options('情绪', '亲子') }] },
  ]
  const { app, heard } = await place(FilterMenu, { entries, modelValue: { kind: 0 } }, ['confirm'])
  for (const text of ['类型', '情绪']) await app.tap(text)
  await app.back()
  for (const text of ['排序', '销量优先', '类型', '亲子', '确定', '亲子', '重置', '确定']) await app.tap(text)
  expect(heard.map(([, chosen]) => chosen)).toEqual([
    { order: 2, kind: 0 },
    { order: 2, kind: 2 },
    { order: 2, kind: 0 },
  ])
})

test.each([
  [
    ' 失眠',
    false,
    ' 失眠',
    [
      ['confirm', false],
      ['search', ' 失眠'],
    ],
  ],
  ['  ', false, '', []],
  [
    '  ',
    true,
    '  ',
    [
      ['confirm', false],
      ['search', '  '],
    ],
  ],
])('searching for "%s", blank allowed: %s', async (typed, searchBlank, left, events) => {
  const given = { modelValue: '', placeholder: '搜索...', button: 'inside', searchBlank }
  const { app, props, heard } = await place(MSearch, given, ['confirm', 'search'])
  await app.type('搜索...', typed)
  app.find('搜索...').dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
  await app.tap('搜索')
  expect([props.modelValue, heard]).toEqual([left, events])
})

describe('password popup', () => {
  type Handle = InstanceType<typeof CPopupPassword>

  test('hands over exactly six digits, stays until its page closes it, and opens empty again', async () => {
    const { app, heard, handle } = await place<Handle>(CPopupPassword, {}, ['submitQuestionPopup'])
    handle.onShowBox()
    await app.wait()
    await app.type('密码', '12345')
    await app.tap('确定')
    expect([app.toast(), heard]).toEqual(['请输入观看密码', []])
    await app.type('密码', '12a34567')
    await app.tapMask()
    await app.tap('确定')
    handle.onHideBox()
    await app.wait()
    handle.onShowBox()
    await app.wait()
    await app.tap('确定')
    expect(heard).toEqual([['submitQuestionPopup', '123456']])
    expect(app.find('已输入0位，共6位')).toBeTruthy()
  })

  test('the back key leaves the page instead of uncovering it', async () => {
    const { app, heard, handle } = await place<Handle>(CPopupPassword, {}, ['hidePopup'])
    handle.onShowBox()
    await app.wait()
    await app.back()
    expect([app.route(), app.text(), heard]).toEqual(['/pages/home/index_new', expect.stringContaining('找咨询师'), []])
  })
})

test('the finger that ends a long press taps nothing, but the next one does', async () => {
  const [held, tapped] = [vi.fn(), vi.fn()]
  const Held = defineComponent(() => {
    const press = useLongPress(held)
    return () => [h('button', toHandlers(press(1)), '证书'), h('button', { onClick: tapped }, '蒙层')]
  })
  const app = await showPart(Held)
  const touch = (kind: string, text: string) => app.find(text).dispatchEvent(new Event(kind, { bubbles: true }))
  touch('pointerdown', '证书')
  await app.wait(500)
  touch('pointerup', '蒙层')
  touch('click', '蒙层')
  expect([held.mock.calls, tapped.mock.calls]).toEqual([[[1]], []])
  for (const kind of ['pointerdown', 'pointerup', 'click']) touch(kind, '蒙层')
  expect(tapped).toHaveBeenCalledTimes(1)
})

test("a person's row opens at a tap, but not when its control is tapped", async () => {
  const follow = vi.fn()
  const control = () => h('button', { onClick: follow }, '关注')
  const { app, heard } = await place(PersonRow, { name: '苏静宜', note: '情绪管理' }, ['click'], { control })
  await app.tap('关注')
  expect([follow.mock.calls.length, heard]).toEqual([1, []])
  for (const text of ['苏静宜', '情绪管理']) await app.tap(text)
  expect(heard).toHaveLength(2)
})

test('a tag row tells only real changes', async () => {
  const options = [
    { id: 1, title: '睡眠' },
    { id: 2, title: '成长' },
  ]
  const { app, props, heard } = await place(SingleTag, { options, defaultIndex: '1' }, ['change'])
  for (const text of ['# 睡眠', '# 成长', '# 成长']) await app.tap(text)
  props.defaultIndex = -1
  await app.wait()
  expect([heard, app.all('[aria-pressed=true]')]).toEqual([[['change', options[1]]], []])
})

test('a pulled history asks once, until its page ends the refresh', async () => {
  const { app, heard, handle } = await place<InstanceType<typeof MovableRefresh>>(MovableRefresh, { isRefresh: true }, [
    'refresh',
  ])
  await app.pullDown()
  await app.pullDown()
  expect(heard).toHaveLength(1)
  handle.endLoad()
  await app.pullDown()
  expect(heard).toHaveLength(2)
})
