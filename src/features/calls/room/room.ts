import { computed, onScopeDispose, reactive, ref, watch } from 'vue'
import { isOk, quietly, succeeded } from '@/core/answers'
import { dialLog } from '@/core/api'
import { useCountdown } from '@/core/countdown'
import { keepCurrent } from '@/core/current'
import { type Numeric, viaLive } from '@/core/endpoints'
import { handleLogin } from '@/core/messaging'
import { currentMember } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { pause } from '@/core/time'
import { allowances } from '@/features/calls/talk/allowances'
import { TIME_IS_UP, useTalkClock } from '@/features/calls/talk/clock'
import { createRoom, orderTime, remindOtherParty } from '@/features/kit/roomEntry/api'
import { useTalkingPage } from '@/features/kit/roomEntry/talkingPage'
import { type PlatformError, same } from '@/platform/basics'
import { device } from '@/platform/device'
import { events } from '@/platform/events'
import { toast, type ToastOptions, withLoading } from '@/platform/feedback'
import { im, ImCode } from '@/platform/im'
import { loginStorage } from '@/platform/login'
import { usePage } from '@/platform/pages'
import { serverNow } from '@/platform/serverClock'
import { BOOKED, reportEntry, reportExit, roomRecord, type RoomRecord } from './api'
import { countdownText } from './countdown'
import { type RoomParticipant, useMeeting } from './meeting'
import { Notice, useRoomMessages } from './messages'

const NO_ENTRY = '无法进入该咨询室'
/** By this stored record the tabs know which of them has entered a room last. */
const LAST_ENTRY = 'room_entry'
const CAMERA_AFTER = 500
const LEAVES_AFTER = 600
const BACK_AFTER = 150
/** A line that is down must not keep anybody in the room. */
const QUIT_AWAITED = 2000
/** The other party is called no more often than this, since each call may ring on their phone. */
const CALLS_EVERY = 120_000

/** The consultation room, from joining its group to leaving the page. */
export function useConsultationRoom() {
  const page = usePage<'/pages/trtcMeeting/trtcMeeting'>()
  const { roomId = '', sn = '' } = page.query
  const voiceOnly = same(page.query.mic, 1)
  const talkingPage = useTalkingPage()
  const stage = ref<'entering' | 'waiting' | 'running' | 'over'>('entering')
  /** Why the room couldn't be entered. */
  const failure = ref('')
  const record = ref<Partial<RoomRecord>>({})
  const notice = ref<string>()
  /** At the booked hour, a member who has waited for it counts as entered, and an absent other party is called. */
  const untilStart = useCountdown(() => {
    void quietly(reportEntry({ sn }))
    void callOther()
  })
  /** Until a booked room starts; none once it has. */
  const countdown = computed(() => (untilStart.running ? countdownText(untilStart.left) : undefined))
  const meeting = useMeeting(roomId)
  let logId: Numeric = 0
  let present = false

  const is = (role: 'to_member_id' | 'from_id', memberId: unknown = currentMember()?.id) => same(record.value[role], memberId)
  const onlySells = (memberId: string) => is('from_id', memberId) && !is('to_member_id', memberId)
  const isOver = () => stage.value === 'over'

  const clock = useTalkClock({
    sn,
    allowance: voiceOnly ? allowances.voiceRoom : allowances.room,
    overLiveRoad: true,
    remind: text => (notice.value = text),
    timeUp: () => endWith(TIME_IS_UP, { ms: 4000 }),
    async log(timelen) {
      const answer = await quietly(viaLive(dialLog)({ sn, timelen, is_jietong: 1, istype: 9, id: logId }))
      if (answer && isOk(answer)) logId = answer.id ?? logId
    },
  })

  const announceOpen = () => messages.notify(Notice.open, '咨询室开启')

  const messages = useRoomMessages(roomId, () => record.value, {
    joined({ nick }) {
      if (stage.value === 'running') return void announceOpen()
      if (isOver()) return
      // The notice may still say that the other party has been reminded to come.
      notice.value = undefined
      void toast(`${nick}进入咨询室`, { momentary: true })
      if (!countdown.value) return
      void quietly(reportEntry({ sn }))
      void messages.notify(Notice.present, '预约同步用户第一个用户')
    },
    renewed: order => order === sn && renewed(),
  })

  /** The others, in the meeting or so far only in its chat; one can also hear the talk without reading along. */
  const people = computed((): RoomParticipant[] => {
    const readers = messages.readers.value.filter(({ userID }) => !meeting.others.some(({ userId }) => userId === userID))
    return [
      ...meeting.others,
      ...readers.map(({ userID, nick, avatar }) => ({ userId: userID, userName: nick, avatarUrl: avatar })),
    ]
  })
  const party = computed(() => people.value.find(({ userId }) => !onlySells(userId)))
  /** Who stands in the main slot: the other party rather than the seller. */
  const other = computed(() => party.value ?? meeting.others[0])
  const bystanders = computed(() => people.value.filter(({ userId }) => userId !== other.value?.userId))

  const enterMeeting = oneAtATime(async () => {
    try {
      await meeting.enter(() => !isOver())
    } catch (error) {
      return void (isOver() || toast((error as PlatformError).message))
    }
    if (isOver()) return
    stage.value = 'running'
    notice.value = undefined
    meeting.microphone = true
    void announceOpen()
    talkingPage.stayAlive()
    if (page.query.camera === 'true' && !voiceOnly) page.later(CAMERA_AFTER, () => (meeting.camera = !isOver()))
  })

  // The meeting begins once both are there and a booked hour has come. After a failure, the next who comes or goes is a new try.
  watch(
    () => stage.value === 'waiting' && !countdown.value && party.value && messages.readers.value,
    mayBegin => mayBegin && enterMeeting(),
  )
  /** Both hear each other: only then does the order's time pass. */
  const isTalking = computed(() => stage.value === 'running' && meeting.others.some(({ userId }) => !onlySells(userId)))
  watch(isTalking, talks => talks && clock.start())
  /** This member waits for the other party, who may be in the chat already and not in the meeting. */
  const isWaiting = () => !isTalking.value && (stage.value === 'waiting' || stage.value === 'running')

  async function readRecord() {
    const answer = await quietly(roomRecord({ sn }))
    if (!answer || !isOk(answer)) return
    record.value = { ...answer.data }
    if (answer.msg) messages.welcome(answer.msg)
  }

  /** An address could pair the own order with a stranger's group. */
  const isOrdersRoom = async () => page.note.byTap || same((await createRoom({ sn })).number, roomId)

  // Nobody waits on for an hour that has ended, or that the other has called off.
  keepCurrent(async () => {
    if (!isWaiting()) return
    const answer = await quietly(viaLive(orderTime)({ sn }))
    if (answer && isOk(answer) && same(answer.response_data, 0) && isWaiting()) endWith('该订单当前不能进入咨询室')
  })

  const askOther = () => viaLive(remindOtherParty)({ sn })
  /** Who is in the chat and doesn't follow into the meeting has left the page, or can't. */
  const hasCome = () => (stage.value === 'running' ? isTalking.value : !!party.value)
  let told: string | undefined

  /** Reminds the other party, and tells the waiting member what the server says to that. Before a booked start nobody is late. */
  async function callOther() {
    if (!isWaiting()) return
    await messages.loadReaders()
    if (!isWaiting() || countdown.value || hasCome()) return
    const answer = await quietly(askOther())
    if (!answer?.msg || answer.msg === told || !(same(answer.code, 2) || isOk(answer))) return
    told = answer.msg
    messages.tell(told)
    notice.value &&= told
  }

  const join = oneAtATime(async () => {
    failure.value = ''
    void clock.readTime()
    // The record first: without it, the other's arrival would start a booked room early.
    await Promise.all([readRecord(), handleLogin(currentMember())])
    try {
      if (!(await isOrdersRoom())) return void (failure.value = NO_ENTRY)
      if (isOver()) return
      present = true
      loginStorage.set(LAST_ENTRY, { roomId, tab: device.tab })
      if ((await im.groups.join(roomId)) === 'waiting' || stage.value !== 'entering') return
    } catch (error) {
      const { code, message } = error as PlatformError
      if (code === ImCode.groupFull) void toast('群成员数量已满')
      failure.value = code === ImCode.noRight || code === ImCode.noSuchGroup ? NO_ENTRY : message
      return
    }
    stage.value = 'waiting'
    void quietly(reportEntry({ sn }))
    void messages.loadOlder()
    clock.count()
    if (page.query.sound === 'true') meeting.microphone = true
    const { advisory_type, status, s_starttime } = record.value
    if (same(advisory_type, BOOKED) && !same(status, 1)) untilStart.start(Number(s_starttime) - serverNow() / 1000)
    else void callOther()
    page.every(CALLS_EVERY, callOther)
  })

  function stop() {
    stage.value = 'over'
    notice.value = undefined
    clock.stop()
    untilStart.stop()
    meeting.leave()
  }

  async function quit() {
    stop()
    if (!present || !currentMember()) return
    present = false
    void quietly(reportExit({ sn }))
    await quietly(im.groups.quit(roomId))
  }

  async function exit() {
    await withLoading('退出中', Promise.race([quit(), pause(QUIT_AWAITED)]))
    page.later(BACK_AFTER, talkingPage.leave)
  }

  function endWith(text: string, how: ToastOptions = {}, after = LEAVES_AFTER) {
    stop()
    void toast(text, how)
    page.later(after, exit)
  }

  function renewed() {
    notice.value = undefined
    clock.readAnew()
  }

  meeting.on('entered', () => quietly(reportEntry({ sn })))
  meeting.on('left', ({ userId }) => {
    if (!onlySells(userId) || !meeting.others.length) endWith('对方已离开', { ms: 3000, mask: true })
  })
  meeting.on('closed', () => endWith('会议已结束', {}, 800))
  meeting.on('lost', () => endWith('网络连接失败'))

  function giveWay() {
    // The member's place in the group now belongs to their other tab.
    present = false
    if (!isOver()) endWith('您已在别处进入咨询室')
  }
  meeting.on('kickedOut', giveWay)
  watch(
    () => loginStorage.get<{ roomId: string; tab: string }>(LAST_ENTRY),
    last => {
      const isElsewhere = present && same(last?.roomId, roomId) && last?.tab !== device.tab
      // Who talks stays until the other tab is in the meeting: to leave earlier would end the talk for the other party.
      if (isElsewhere && !meeting.others.length) giveWay()
    },
  )

  events.on('login_ended', exit)
  page.onBack(() => true)
  page.onLoad(async () => (await talkingPage.isWanted('现在进入咨询室吗？')) && join())
  onScopeDispose(quit)

  return reactive({
    roomId,
    sn,
    voiceOnly,
    stage,
    isTalking,
    failure,
    record,
    notice,
    countdown,
    clock,
    meeting,
    messages,
    is,
    join,
    exit,
    other,
    bystanders,

    whileRunning:
      <Args extends unknown[]>(act: (...args: Args) => unknown) =>
      (...args: Args) =>
        stage.value === 'running' ? act(...args) : toast('咨询还未开始'),

    /** A renewal has been paid at this end. */
    async announceRenewal() {
      renewed()
      await messages.notify(Notice.renewed, sn)
    },

    remindOther: oneAtATime(async () => {
      if (hasCome()) return toast('对方已在咨询室')
      const answer = await withLoading('加载中', askOther())
      if (same(answer.code, 2) || succeeded(answer)) notice.value = answer.msg
    }),
  })
}

export type Room = ReturnType<typeof useConsultationRoom>
