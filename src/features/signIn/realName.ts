import { isOk, quietly, reasonOf } from '@/core/answers'
import { logout } from '@/core/session'
import { same } from '@/platform/basics'
import { device } from '@/platform/device'
import { face } from '@/platform/face'
import { report } from '@/platform/faults'
import { toast, withLoading } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { endFaceCheck, type FaceRecord, realNameGate, startFaceCheck } from './api'

const PASSED = 1000
const failures: Record<number, string> = {
  1001: '服务器错误',
  1003: '认证已取消',
  2002: '当前网络不佳',
  2003: '设备时间错误',
  2006: '刷脸认证失败',
}
const NO_ANSWER = '网络请求失败'

/** The device's values, as every sign-in and face check sends them. */
export async function deviceRecord(): Promise<FaceRecord> {
  const [oaiddev = '', metaInfo = ''] = await Promise.all([quietly(device.id()), quietly(face.meta())])
  return { oaiddev, metaInfo, certifyId: '', is_true: 2 }
}

/** One face check; the person is told how it ended. "refused": the server didn't let it begin. */
export async function checkFace(record: FaceRecord): Promise<'passed' | 'failed' | 'refused'> {
  const begun = await withLoading('正在加载', quietly(startFaceCheck(record)))
  const certifyId = begun && isOk(begun) && begun.data?.certifyId
  if (!certifyId) {
    void toast(begun ? reasonOf(begun) : NO_ANSWER)
    return 'refused'
  }

  const result = await face.verify(certifyId).catch(report)
  const passed = result === PASSED
  void (passed ? toast('认证成功', { ms: 2500 }) : toast(failures[Number(result)]))
  // The next request may read what this one stores, such as the identity; a failure needn't wait.
  const ended = quietly(endFaceCheck({ ...record, certifyId, is_true: passed ? 1 : record.is_true }))
  if (passed) await withLoading('', ended)
  return passed ? 'passed' : 'failed'
}

/**
 * The real-name gate, right after a token was stored. True: the login goes on. Otherwise it has ended, or
 * the face screen has taken it over, in the mode of the login page (9) or of the binding screen (10).
 */
export async function passGate(record: FaceRecord, faceMode: 9 | 10) {
  const gate = await withLoading('正在加载', quietly(realNameGate({ deviceType: record.oaiddev })))
  if (same(gate?.code, 1)) return true
  if (same(gate?.code, 3) && pages.open('/pages/face/face', { types: faceMode })) return false

  if (!same(gate?.code, 2)) void toast(gate ? reasonOf(gate) : NO_ANSWER)
  else if ((await checkFace({ ...record, certifyId: gate?.certifyId ?? '' })) === 'passed') return true
  logout()
  return false
}

export const maskName = (name = '') => `${name.slice(0, 1)}**`
export const maskCardid = (cardid: string) => `${cardid.slice(0, 3)}${'*'.repeat(11)}${cardid.slice(14)}`
