import { onScopeDispose, ref, shallowReactive } from 'vue'
import { oneAtATime } from '@/core/taps'
import type { Off } from '@/platform/basics'
import { type BleDevice, bluetooth } from '@/platform/bluetooth'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { bandsOf, type BrainData, playedPacket, readPacket, SILENCE } from './packet'

const LONGEST_HISTORY = 60
const NAME = 'Brain'
const PLAYED_MS = 30_000
const PACKET_EVERY_MS = 50

/** A headset's values, or those of a played one. Leaving the page ends either. */
export function useHeadset() {
  const page = usePage()
  const status = ref('未初始化蓝牙')
  const plays = ref(false)
  const shown = shallowReactive({ data: SILENCE, history: [] as number[][] })
  let device: BleDevice | undefined
  let stopPlaying: Off | undefined

  function show(data: BrainData) {
    shown.data = data
    shown.history = [bandsOf(data), ...shown.history].slice(0, LONGEST_HISTORY)
  }

  function disconnect() {
    const former = device
    device = undefined
    former?.close()
    status.value = '蓝牙已断开'
    Object.assign(shown, { data: SILENCE, history: [] })
  }

  onScopeDispose(disconnect)

  async function connect(found: BleDevice) {
    device?.close()
    device = found
    status.value = `发现设备：${found.name}，正在连接...`
    let outcome: string
    try {
      await found.connect(() => device === found && disconnect())
      const receives = await found.listen(bytes => {
        const data = device === found && readPacket(bytes)
        if (data) show(data)
      })
      outcome = receives ? '蓝牙连接成功，正在接收数据' : '未找到数据通道'
    } catch {
      outcome = '连接失败'
    }
    if (device === found) status.value = outcome
    else found.close()
  }

  const scan = oneAtATime(async () => {
    const before = status.value
    try {
      await bluetooth.open()
      status.value = '蓝牙初始化成功，开始扫描...'
      const found = await bluetooth.choose()
      if (found?.name.includes(NAME)) return await connect(found)
      status.value = before
      if (found) void toast('所选设备不是脑波仪')
    } catch {
      status.value = '蓝牙开启失败，请开启手机蓝牙'
      // A simulation overwrites the status at once, so a toast tells it too.
      if (plays.value) void toast(status.value)
    }
  })

  function stop() {
    stopPlaying?.()
    plays.value = false
  }

  function play() {
    stop()
    if (device) disconnect()
    const end = Date.now() + PLAYED_MS
    plays.value = true
    status.value = '模拟数据运行中...'
    stopPlaying = page.every(PACKET_EVERY_MS, () => {
      const left = end - Date.now()
      if (left > 0) {
        status.value = `模拟中，剩余 ${Math.ceil(left / 1000)} 秒`
        show(playedPacket())
      } else {
        stop()
        status.value = '30秒模拟结束'
      }
    })
  }

  return { status, plays, shown, scan, disconnect, play, stop }
}
