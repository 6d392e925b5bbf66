/** What the app tells the servers on the side. Nobody waits for these, and a lost connection shows nothing. */
import { same } from '@/platform/basics'
import { device } from '@/platform/device'
import { toast } from '@/platform/feedback'
import { hasToken } from '@/platform/storage'
import { isOk, quietly } from './answers'
import * as api from './api'
import type { Numeric } from './endpoints'
import { pause, unixNow } from './time'

export const reportActivity = (type: number) => quietly(api.dailyActivity({ type }))
export const reportPhoneType = () => quietly(api.phoneType({ platform: device.platform }))
export const reportPushClient = (cid: string) => quietly(api.pushClientId({ cid }))
export const reportDevice = (deviceId: string) => quietly(api.deviceOnline({ deviceType: deviceId }))
export const pushToMember = (id: Numeric, type: number) => quietly(api.memberPush({ id, type }))
/** For a member who opens a detail page: tells the server two minutes later, whether or not the page is still open. */
export const noticeLater = () => void (hasToken() && pause(120_000).then(() => quietly(api.backstageNotice())))
export const giveCoupons = (mode: number, member_id: Numeric) => quietly(api.grantCoupons({ mode, member_id }))

/** Whether the server lets the app collect device data; without an answer it doesn't. */
export const mayCollectDeviceData = async () => same((await quietly(api.limitsOfAuthority()))?.data?.is_obtain, 1)

export async function reportCall(call: {
  order_id: string
  is_jietong: number
  timelen: number
  addtime?: number
  endtime?: number
}) {
  const { order_id: sn, is_jietong, timelen } = call
  const times = { addtime: call.addtime || unixNow(), endtime: call.endtime || unixNow() }
  const answer = await quietly(api.dialLog({ sn, is_jietong, timelen, ...times }))
  if (answer && !isOk(answer)) void toast(answer.msg)
}
