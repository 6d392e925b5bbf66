import { startApp } from '@test/app'
import { expect, test, vi } from 'vitest'
import { drawBarChart, drawRawWave, drawWaterfall } from './charts'
import { colourOf, readPacket, SILENCE } from './packet'

const PAGE = '/website/BrainWave/BrainWave'
const packet = (...bytes: number[]) => new DataView(Uint8Array.from(bytes).buffer)
const HEAD = [9, 1, 0, 0, 2, 0, 3, 0, 4, 0, 5, 0, 6]

test('a packet of 20 bytes holds big-endian bands and three little-endian samples; a shorter one is nothing', () => {
  const bytes = [...HEAD, 255, 255, 44, 1, 0, 128, 7]
  const bands = { delta: 256, theta: 2, alpha: 3, betaL: 4, betaH: 5, gamma: 6 }
  expect(readPacket(packet(...bytes))).toEqual({ eye: 9, ...bands, rawWave: [-1, 300, -32768] })
  expect(readPacket(packet(...bytes.slice(1)))).toBeUndefined()
})

test('the colours run from blue through cyan and white to magenta', () => {
  expect([0, 0.2, 0.5, 0.66, 1].map(colourOf)).toEqual([
    'rgb(0 0 255)',
    'rgb(0 153 255)',
    'rgb(130 255 255)',
    'rgb(255 255 255)',
    'rgb(255 0 255)',
  ])
})

test('the charts stand on their lower edge and stop at the upper one', () => {
  const brush = {
    canvas: { width: 700, height: 200 },
    ...Object.fromEntries(
      ['clearRect', 'fillRect', 'fillText', 'beginPath', 'moveTo', 'lineTo', 'stroke'].map(name => [name, vi.fn()]),
    ),
  }
  const on = brush as unknown as CanvasRenderingContext2D & Record<'fillRect' | 'lineTo', ReturnType<typeof vi.fn>>
  drawWaterfall(on, [[400], [100]])
  expect(on.fillRect.mock.calls).toEqual([
    [0, 0, 700 / 32 - 1, 200],
    [3, 99, 700 / 32 - 1, 99],
  ])
  on.fillRect.mockClear()
  drawBarChart(on, { ...SILENCE, delta: 999 })
  expect(on.fillRect.mock.calls.slice(0, 2)).toEqual([
    [0, 200, 92, 0],
    [100, 30, 92, 170],
  ])
  drawRawWave(on, [400, -400])
  expect(on.lineTo.mock.calls.slice(0, 2)).toEqual([
    [0, 200],
    [350, 0],
  ])
})

test('the simulation counts down and ends; a new start begins anew, and stopping leaves the text', async () => {
  const app = await startApp(PAGE)
  await app.tap('启动30秒模拟数据')
  expect(app.text()).toContain('模拟数据运行中...')
  await app.wait(20_000)
  expect(app.text()).toContain('模拟中，剩余 10 秒')
  await app.tap('启动30秒模拟数据')
  await app.wait(29_900)
  expect(app.text()).toContain('模拟中，剩余 1 秒')
  await app.wait(200)
  expect(app.text()).toContain('30秒模拟结束')

  await app.tap('启动30秒模拟数据')
  await app.wait(1000)
  await app.tap('停止模拟')
  await app.wait(5000)
  expect(app.text()).toContain('模拟中，剩余 29 秒')
})

class Channel extends EventTarget {
  properties = { notify: true }
  startNotifications = async () => {}
}

/** A device that the browser's list offers. */
function headset(name: string, o: { channels?: object[]; fails?: boolean } = {}) {
  const found = Object.assign(new EventTarget(), {
    name,
    gatt: {
      connect: vi.fn(async () => {
        if (o.fails) throw new DOMException('', 'NetworkError')
      }),
      disconnect: vi.fn(() => found.dispatchEvent(new Event('gattserverdisconnected'))),
      getPrimaryServices: async () => [{ getCharacteristics: async () => o.channels ?? [new Channel()] }],
    },
  })
  return found
}

async function near(found: ReturnType<typeof headset> | null) {
  const app = await startApp('/pages/min/uniqrcode/index')
  await app.open(PAGE)
  const bluetooth = {
    getAvailability: async () => true,
    requestDevice: async () => found ?? Promise.reject(new DOMException('', 'NotFoundError')),
  }
  Object.defineProperty(navigator, 'bluetooth', { value: bluetooth, configurable: true })
  await app.tap('开启蓝牙 & 扫描设备')
  Reflect.deleteProperty(navigator, 'bluetooth')
  return app
}

test.for([
  ['left', null, '未初始化蓝牙', undefined],
  ['another device', headset('brain'), '未初始化蓝牙', '所选设备不是脑波仪'],
  ['a headset', headset('My Brain'), '蓝牙连接成功，正在接收数据', undefined],
  ['without a channel', headset('Brain', { channels: [{ properties: {} }] }), '未找到数据通道', undefined],
  ['out of reach', headset('Brain', { fails: true }), '连接失败', undefined],
] as const)('%s', async ([, found, status, told]) => {
  const app = await near(found)
  expect(app.text()).toContain(status)
  expect(app.toast()).toBe(told)
})

test('without Bluetooth the person is asked to switch it on', async () => {
  const app = await startApp(PAGE)
  await app.tap('开启蓝牙 & 扫描设备')
  expect(app.text()).toContain('蓝牙开启失败，请开启手机蓝牙')
})

test('a headset is let go by the simulation and by leaving; one that is lost is told', async () => {
  const found = headset('Brain')
  const app = await near(found)
  found.gatt.disconnect()
  await app.wait()
  expect(app.text()).toContain('蓝牙已断开')

  const other = headset('Brain')
  const next = await near(other)
  await next.tap('启动30秒模拟数据')
  expect(other.gatt.disconnect).toHaveBeenCalledOnce()

  const last = headset('Brain')
  await (await near(last)).back()
  expect(last.gatt.disconnect).toHaveBeenCalledOnce()
})
