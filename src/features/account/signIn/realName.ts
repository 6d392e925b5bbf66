import { quietly, reasonOf, succeeded } from '@/core/answers'
import { UNREADABLE } from '@/core/endpoints'
import { logout } from '@/core/session'
import { pause } from '@/core/time'
import { same } from '@/platform/basics'
import { device } from '@/platform/device'
import { face } from '@/platform/face'
import { report } from '@/platform/faults'
import { toast, withLoading } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { getTokenStorage } from '@/platform/storage'
import { endFaceCheck, type FaceRecord, realNameGate, startFaceCheck } from './api'
import { holdLogin, keepLogin } from './pendingLogin'

const PASSED = 1000
const failures: Record<number, string> = {
  1001: '服务器错误',
  1003: '认证已取消',
  2002: '当前网络不佳',
  2003: '设备时间错误',
  2006: '刷脸认证失败',
}
const NO_ANSWER = '网络请求失败'
/** `types` is the face screen's mode. */
const gates = { login: { types: 9, passedShowsMs: 300 }, binding: { types: 10, passedShowsMs: 500 } }

/** The device's values, as every sign-in and face check sends them. */
export async function deviceRecord(): Promise<FaceRecord> {
  const [oaiddev = '', metaInfo = ''] = await Promise.all([quietly(device.id()), quietly(face.meta())])
  return { oaiddev, metaInfo, certifyId: '', is_true: 2 }
}

/** One face check; the person is told how it ended. Undefined: it didn't begin. */
export async function checkFace(record: FaceRecord) {
  const page = pages.stack().at(-1)!
  const begun = await withLoading('正在加载', quietly(startFaceCheck(record)))
  if (!pages.stack().includes(page)) return
  if (!begun) return void toast(NO_ANSWER)
  if (!succeeded(begun)) return
  const certifyId = begun.data?.certifyId
  if (!certifyId) return void toast(UNREADABLE)

  const result = await face.verify(certifyId).catch(report)
  const passed = result === PASSED
  void (passed ? toast('认证成功', { ms: 2500 }) : toast(failures[Number(result)]))
  return { passed, reported: quietly(endFaceCheck({ ...record, certifyId, is_true: passed ? 1 : record.is_true })) }
}

/**
 * The real-name gate, right after a token was stored. True: the login goes on. Otherwise it has ended, or
 * the face screen has taken it over.
 */
export async function passGate(record: FaceRecord, from: keyof typeof gates) {
  const { types, passedShowsMs } = gates[from]
  const token = getTokenStorage()
  const isSameLogin = () => token === getTokenStorage()
  holdLogin()

  const gate = await withLoading('正在加载', quietly(realNameGate({ deviceType: record.oaiddev })))
  if (!isSameLogin()) return false
  if (same(gate?.code, 3) && pages.open('/pages/face/face', { types })) {
    holdLogin()
    return false
  }

  let passed = same(gate?.code, 1)
  if (same(gate?.code, 2)) {
    passed = !!(await checkFace({ ...record, certifyId: gate?.certifyId ?? '' }))?.passed
    if (passed) await pause(passedShowsMs)
  } else if (!passed) void toast(gate ? reasonOf(gate) : NO_ANSWER)

  if (!isSameLogin()) return false
  if (passed) keepLogin()
  else logout()
  return passed
}

export const maskName = (name = '') => `${name.slice(0, 1)}**`
export const maskCardid = (cardid: string) => `${cardid.slice(0, 3)}${'*'.repeat(11)}${cardid.slice(14)}`
