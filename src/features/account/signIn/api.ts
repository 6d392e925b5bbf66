import { live, main, mirror, type Numeric, rest, sister } from '@/core/endpoints'

export interface CallingCode {
  /** Digits, without the plus sign. */
  phonecode: string
  name: string
}
export const phoneCodes = main<void, { response_data: CallingCode[] }>('/user/phonecode')
export const mathQuestion = main<{ phonecode: string; mobile: string }, { data: { question: string } }>(
  '/Logins/generateMathQuestion',
)

/** What a face check is asked with: the device's values and the check's own state. */
export interface FaceRecord {
  oaiddev: string
  metaInfo: string
  certifyId: string
  /** 2 until a face check has passed, then 1 */
  is_true: 1 | 2
  mobile?: string
  /** For a member without an identity on file. */
  name?: string
  cardid?: string
  id?: Numeric
}

export interface Credentials {
  mobile: string
  phonecode: string
  /** 1 by SMS code, 2 by password */
  type: 1 | 2
  code: string
  password: string
}

export type Token = { response_data: { access_token: string; member_id?: Numeric; head_img?: string; nickname?: string } }
export const login = rest<Credentials & Partial<FaceRecord>, Token>('/user/user/login')

export interface WeChatAccount {
  unionid: string
  openid: string
  access_tokens: string
}
export const thirdLogin = rest<
  { openid: string; from_source: number; sex: number; head_img: string; nickname: string },
  {
    response_data: {
      /** 0: this WeChat account belongs to no member yet. */
      code?: Numeric
      results?: { unionid: string; openid: string; access_token: string }
      access_token?: string
      /** 1: the member has no mobile number yet. */
      is_mobile_binding?: Numeric
    }
  }
>('/user/user/third_login')
export const weChatBinding = rest<WeChatAccount & { mobile: string; code: string; phonecode: string }, Token>(
  '/user/user/weixin_loginN',
)

export const bindMobile = rest<FaceRecord & { mobile: string; code: string }, { response_data: object }>(
  '/user/user/bind_mobile',
  { once: 'untilHeard' },
)

export const webAuthorisationApp = main<void, { data: { appid: string } }>('/Weixin/getAppid')
export const weChatOpenid = main<{ code: string }, { data: { openid: string } }>('/Weixin/getOpenid')
export const weChatWebLogin = rest<
  { code: string },
  { response_data: { access_token: string; member_id: Numeric; userInfo?: { head_img: string; nickname: string } } }
>('/user/user/weixin_login')

/** `code` 1 verified, 2 a face check is due, 3 no identity on file */
export const realNameGate = mirror<{ deviceType: string }, { certifyId: string }>('/api/getMemberRealName')
export const startFaceCheck = mirror<FaceRecord, { data: { certifyId: string } }>('/api/getMemberCardid')
export const endFaceCheck = mirror<FaceRecord>('/api/getFaceVerifyInfo')

export interface GuideStatus {
  /** 2: the first-login guide is done. */
  window: Numeric
  account: Numeric
  identity: Numeric
}
export const guideStatus = live<void, { data: GuideStatus }>('/Demand/DemandGuide/getMyStatus')

export const loginPositionLog = sister<{ member_id: number; type: number; address: string; version_number: string }>(
  '/Somnara/memberLoginLog',
)
/** `type` 1 seeks help, 2 wants to counsel */
export const chooseRoad = live<{ type: number }>('/Demand/DemandGuide/clickDemandLabel')
