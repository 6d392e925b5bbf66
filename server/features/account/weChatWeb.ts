/** Plays WeChat's web authorisation, and answers what the app does with its codes. */
import { randomUUID } from 'node:crypto'
import { html } from 'hono/html'
import * as api from '@/features/account/signIn/api'
import { answer, app, refuse } from '@server/frame'
import { toolHead } from '@server/toolHead'
import { enrol, socialAccounts } from '@server/world/account/logins'
import { memberById, tokenOf } from '@server/world/account/members'
import { state } from '@server/world/state'

const ACCOUNTS = { 已绑定的账号: 'bound', 未绑定的账号: 'unbound' }
const EXPIRED = '微信授权已失效，请重新登录'

/** The WeChat account behind each code that hasn't been used. */
const codes = state(() => new Map<string, string>())

function redeem(code: string) {
  const account = codes().get(code)
  codes().delete(code)
  return account
}

app.get('/local/wechat', context => {
  const { redirect_uri = '', state = '' } = context.req.query()
  if (!redirect_uri.startsWith(`${new URL(context.req.url).origin}/`)) return context.text('redirect_uri 参数错误', 400)

  const choices = Object.entries(ACCOUNTS).map(([name, account]) => {
    const code = randomUUID()
    codes().set(code, account)
    const back = new URL(redirect_uri)
    back.searchParams.set('code', code)
    back.searchParams.set('state', state)
    return html`<a href="${back.href}" onclick="location.replace(this.href); return false">${name}</a>`
  })
  return context.html(
    html`<!doctype html>
      ${toolHead('微信授权')}
      <style>
        body {
          max-width: 300px;
          margin: 20vh auto;
          font: 16px/1.6 system-ui;
          text-align: center;
        }
        a {
          display: block;
          margin-top: 16px;
          padding: 12px;
          border-radius: 8px;
          background: #22b573;
          color: #fff;
          text-decoration: none;
        }
      </style>
      <h2>微信授权（本地测试）</h2>
      <p>Quarnivox 申请使用你的昵称和头像</p>
      ${choices}`,
  )
})

answer(api.webAuthorisationApp, () => ({ data: { appid: 'local' } }))

answer(api.weChatOpenid, ({ code }) => {
  // The phone's test sheet gives the account itself as its code.
  const openid = redeem(code) ?? Object.values(ACCOUNTS).find(account => account === code)
  return openid ? { data: { openid } } : refuse(EXPIRED)
})

answer(api.weChatWebLogin, ({ code }) => {
  const account = redeem(code)
  if (!account) return refuse(EXPIRED)
  const member = memberById(socialAccounts().get(account)) ?? enrol({ mobile: '' })
  socialAccounts().set(account, member.id)
  const { id, head_img, nickname } = member
  return { error_code: 0, response_data: { access_token: tokenOf(member), member_id: id, userInfo: { head_img, nickname } } }
})
