/** WeChat's web authorisation: the browser leaves for WeChat's page, and comes back to a fresh start with a code. */
import { PlatformError } from './basics'
import { toast } from './feedback'
import { rewriteSearch } from './launch'
import { settings } from './settings'
import { tabStorage } from './storage'

const STATE = 'wechat_state'

export const weChatAuthorisation = {
  leaveFor(appid: string) {
    if (!settings.weChatAuthorisation) throw new PlatformError('unavailable', '当前环境不支持微信登录')
    const state = crypto.getRandomValues(new Uint32Array(4)).join('')
    tabStorage.set(STATE, state)
    const query = new URLSearchParams({
      appid,
      redirect_uri: location.href,
      response_type: 'code',
      scope: 'snsapi_userinfo',
      state,
    })
    location.assign(`${settings.weChatAuthorisation}?${query}#wechat_redirect`)
  },

  /** Gives the code once, and only to the tab that asked for it: somebody else's link must not sign this person in. */
  takeCode() {
    const search = new URLSearchParams(location.search)
    const code = search.get('code')
    if (!code) return undefined
    const asked = tabStorage.get<string>(STATE)
    tabStorage.remove(STATE)
    rewriteSearch(rest => (rest.delete('code'), rest.delete('state')))
    if (search.get('state') === asked) return code
    void toast('微信授权已失效，请重新登录')
  },
}
