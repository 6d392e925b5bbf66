/** What both consoles do: check the devices, begin, end, play the anchor's own files. */
import { computed, reactive, watch } from 'vue'
import { throttle } from '@/core/taps'
import type { TabMember } from '@/features/account/signIn/tabLogin'
import type { LivePreview } from '@/features/live/previews/api'
import { timeOf } from '@/features/live/previews/previews'
import { mayBegin } from '@/features/live/show/show'
import { device } from '@/platform/device'
import { agrees, modal, toast } from '@/platform/feedback'
import { rtc } from '@/platform/rtc'
import { useConsoleRoom } from '@/features/live/console/consoleRoom'
import type { ConsoleSession } from '@/features/live/console/session'

export interface DeskProps {
  session: ConsoleSession
  live: LivePreview
  member: TabMember
}

async function checkBrowser() {
  const { ok, encode, decode } = await rtc.support()
  if (!ok || !encode || !decode) await modal({ text: '当前浏览器不支持直播，请更换浏览器，或升级浏览器！', cancel: false })
}

export function useDesk({ session, live, member }: DeskProps) {
  const room = useConsoleRoom(live, member, session)
  const { show, camera } = room
  const boxes = reactive({ checking: false, ending: false, playing: false })
  void checkBrowser()

  // The devices are checked as soon as the anchor is in the room.
  watch(
    () => room.group.state === 'inside',
    inside => inside && show.state === 'setup' && !show.running && (boxes.checking = true),
    { immediate: true },
  )
  watch(
    () => camera.tried && !!camera.failure,
    async failed => {
      // The restart would take a running live off the air, and without a camera it couldn't go on.
      if (failed && !room.isLive && (await agrees('请检查是否打开摄像头权限，或检测摄像头是否被其他软件占用'))) device.restart()
    },
  )

  return {
    room,
    boxes,
    state: computed(() => (show.state === 'over' ? 'over' : room.isLive ? 'live' : 'setup')),
    begin: throttle(async () => {
      if (!(await show.goOn()) && (await mayBegin({ ...live, timing_his: timeOf(live) }))) await show.goLive()
    }, 600),
    check: () => (show.state === 'over' ? toast('直播已结束') : (boxes.checking = true)),
    openPlayer: () => (room.isLive ? (boxes.playing = true) : toast('请开始直播')),

    async end() {
      await show.end()
      if (show.state !== 'live') boxes.ending = false
    },
  }
}

export type Desk = ReturnType<typeof useDesk>
