import { ref } from 'vue'
import { isOk, reasonOf } from '@/core/answers'
import type { Answer } from '@/core/endpoints'
import { mayCollectDeviceData, userLine } from '@/core/reports'
import { setTokenStorage } from '@/core/session'
import { oneAtATime } from '@/core/taps'
import { permittedOnAndroid } from '@/features/permissions/permitted'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { type Provider, social } from '@/platform/social'
import { storage } from '@/platform/storage'
import { settleIn, useLanding } from './afterLogin'
import { type Credentials, type FaceRecord, login, thirdLogin, type WeChatAccount, weChatBinding } from './api'
import { deviceRecord, passGate } from './realName'

const sources = { weixin: 2, qq: 3, sinaweibo: 4 }
const NO_REGION = { province_id: '', province_name: '', city_id: '', city_name: '', area_id: '', area_name: '' }

/** Stores the token of an accepted sign-in. A refusal is told, and gives false. */
export function tookToken(answer: Answer<{ response_data: { access_token?: string } }>) {
  const token = isOk(answer) && answer.response_data?.access_token
  if (token) setTokenStorage(token)
  else void toast(reasonOf(answer))
  return !!token
}

/** The roads of the login page. Each ends in the same sequence: token, real-name gate, record, landing. */
export function useSignIn() {
  const page = usePage()
  const { forwarded, land } = useLanding()
  /** A WeChat account that belongs to no member yet. */
  const unbound = ref<WeChatAccount>()

  storage.set('ishasLogin', '1')
  void mayCollectDeviceData().then(() => page.isOnTop() && permittedOnAndroid('READ_PHONE_STATE', { isType: 9 }))

  async function goOn(record: FaceRecord) {
    if (!(await passGate(record, 9))) return
    void userLine(record.oaiddev)
    await toast('登录成功', { mask: true })
    void settleIn()
    await land()
  }

  const byMobile = oneAtATime(async ({ code, password, ...who }: Credentials) => {
    if (!(await permittedOnAndroid('WRITE_EXTERNAL_STORAGE', { isType: 9 }))) return
    const record = { ...who, ...NO_REGION, ...(await deviceRecord()) }
    if (tookToken(await withLoading('登录中', login({ ...record, code, password })))) await goOn(record)
  })

  const byProvider = oneAtATime(async (provider: Provider) => {
    const granted = await withLoading('请稍候...', social.signIn(provider))
    if (!granted) return
    const openid = (provider === 'weixin' ? granted.code : granted.openid) ?? ''
    const answer = await withLoading('请稍候...', thirdLogin({ openid, from_source: sources[provider], sex: 1, head_img: '', nickname: '' }))
    const { code, results, is_mobile_binding } = answer.response_data ?? {}

    if (isOk(answer) && provider === 'weixin' && same(code, 0) && results) {
      unbound.value = { unionid: results.unionid, openid: results.openid, access_tokens: results.access_token }
    } else if (tookToken(answer)) {
      if (same(is_mobile_binding, 1)) pages.open('/pages/login/bindmobile')
      else await goOn(await deviceRecord())
    }
  })

  const byBinding = oneAtATime(async (form: { mobile: string; code: string; phonecode: string }) => {
    if (!unbound.value || !tookToken(await withLoading('登录中', weChatBinding({ ...form, ...unbound.value })))) return
    unbound.value = undefined
    await goOn({ ...(await deviceRecord()), mobile: form.mobile })
  })

  return { forwarded, unbound, byMobile, byProvider, byBinding }
}
