import { ref } from 'vue'
import { isOk } from '@/core/answers'
import { mayCollectDeviceData, reportDevice } from '@/core/reports'
import { oneAtATime } from '@/core/taps'
import { permittedOnAndroid } from '@/features/kit/permissions/permitted'
import { same } from '@/platform/basics'
import { withLoading } from '@/platform/feedback'
import { pages, usePage } from '@/platform/pages'
import { type Provider, social } from '@/platform/social'
import { useLanding } from './afterLogin'
import { type Credentials, type FaceRecord, thirdLogin, type WeChatAccount, weChatBinding } from './api'
import { deviceRecord, passGate } from './realName'
import { signInByMobile, tookToken } from './token'

const sources = { weixin: 2, qq: 3, sinaweibo: 4 }

/** The roads of the login page. Each ends in the same sequence: token, real-name gate, record, landing. */
export function useSignIn() {
  const page = usePage()
  const { forwarded, arrive } = useLanding({ callbackUrl: page.query.callbackUrl })
  /** A WeChat account that belongs to no member yet. */
  const unbound = ref<WeChatAccount>()

  const mayReadDevice = mayCollectDeviceData()

  async function goOn(record: FaceRecord) {
    if (!(await passGate(record, 'login'))) return
    void reportDevice(record.oaiddev)
    await arrive()
  }

  const byMobile = oneAtATime(async (credentials: Credentials) => {
    if (await mayReadDevice) await permittedOnAndroid('READ_PHONE_STATE', { isType: 9 })
    if (!(await permittedOnAndroid('WRITE_EXTERNAL_STORAGE', { isType: 9 }))) return
    const record = await signInByMobile(credentials)
    if (record) await goOn(record)
  })

  const byProvider = oneAtATime(async (provider: Provider) => {
    const granted = await withLoading('请稍候...', social.signIn(provider))
    if (!granted) return
    const openid = (provider === 'weixin' ? granted.code : granted.openid) ?? ''
    const answer = await withLoading(
      '请稍候...',
      thirdLogin({ openid, from_source: sources[provider], sex: 1, head_img: '', nickname: '' }),
    )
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
