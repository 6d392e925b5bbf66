/** A member at a desk, on the site of the browser edition. */
import type { Route } from '@/platform/pageTable'
import { CLIENT, type Start, startApp } from './app'

export const SITE: Route = '/website/index/index'

/** Signed in by the site's own form, with the home page below whatever opens next. */
export async function onSite(o: Start = {}) {
  const app = await startApp(SITE, {}, o)
  await app.tap('未登录')
  await app.type('请输入手机号', CLIENT)
  await app.type('请输入密码', 'quarni123')
  await app.tap('登录', 1)
  await app.wait(1000)
  return app
}
