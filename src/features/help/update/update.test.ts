import { newest } from '@server/features/help/update'
import { CLIENT, showPart } from '@test/app'
import { phone } from '@test/phone'
import { expect, onTestFinished, test, vi } from 'vitest'
import { h, ref } from 'vue'
import { device } from '@/platform/device'
import { settings } from '@/platform/settings'
import UpdataVersion from './UpdataVersion.vue'
import { isNewer } from './versions'

test.for([
  ['android', '3.10.0', true],
  ['android', '4.0', true],
  ['android', '3.9.3.1', true],
  ['android', '3.9.3', false],
  ['android', '3.8.12', false],
  ['android', '', false],
  ['ios', '3.9.4', true],
  ['ios', '3.9.3', false],
] as const)('on %s with 3.9.3, "%s" is newer: %s', ([platform, edition, newer]) => {
  expect(isNewer(edition, { platform, version: '3.9.3', build: 393 })).toBe(newer)
})

async function host(release: Partial<ReturnType<typeof newest>> = {}, platform = 'android') {
  const dialog = ref<InstanceType<typeof UpdataVersion>>()
  const app = await showPart({ render: () => h(UpdataVersion, { ref: dialog }) }, { as: CLIENT, search: { device: platform } })
  Object.assign(newest(), release)
  const ended: string[] = []
  for (const how of ['restart', 'exit'] as const) {
    const spy = vi.spyOn(device, how).mockImplementation(() => void ended.push(how))
    onTestFinished(() => spy.mockRestore())
  }
  async function check(announce = false) {
    void dialog.value!.checkVersionClick(announce)
    await app.wait()
  }
  return { app, check, ended }
}

test('what a check has found is said only when asked for, also that it has found no answer', async () => {
  const { app, check } = await host()
  await check()
  expect(app.requests('/webset/version').at(-1)).toMatchObject({ method: 'GET' })
  expect(app.requests('/webset/version').at(-1)!.fields).toEqual({ type: '1', version_number: '3.9.3', device: 'android' })
  for (const mood of ['offline', 'garbage', 'empty'] as const) {
    app.mood(mood)
    await check()
    expect(app.toast()).toBeUndefined()
  }
  await check(true)
  expect(app.toast()).toBe('暂时无法检查更新，请稍后再试')
  app.mood('normal')
  await check(true)
  expect(app.toast()).toBe('暂无更新')
})

test('a release shows its notes once, can be closed, and restarts the app when it has arrived', async () => {
  const { app, check, ended } = await host({ edition: '4.0', content: '一\\n二\n三' })
  await check()
  await app.tap('关闭')
  await check()
  expect(app.all('.popup li').map(line => line.textContent)).toEqual(['一', '二\n三'])
  app.reply('.apk', 'garbage')
  await app.tap('立即更新')
  expect([app.toast(), ended]).toEqual(['下载失败，请重试', []])
  app.reply('.apk', 'normal')
  await app.tap('立即更新')
  expect(ended).toEqual(['restart'])
})

test('on mobile data a notice comes first, and the dialog is compulsory', async () => {
  const { app, check } = await host({ edition: '3.9.4', content: '' })
  phone.cellular = true
  await check()
  expect(app.text()).toContain('检测到您目前非Wifi连接')
  await app.tap('确定')
  await app.back()
  expect(app.text()).toContain('解决了一些已知问题')
  expect(() => app.find('关闭')).toThrow()
})

test.for(['http://example.com/a.apk', '//example.com/a.apk', ''])('nothing is fetched from "%s"', async url => {
  const { app, check, ended } = await host({ edition: '4.0', url })
  await check()
  await app.tap('立即更新')
  expect([app.toast(), app.requests('.apk'), ended]).toEqual(['升级包地址不安全，已取消下载', [], []])
})

test('a package that cannot be installed is told, and the app quits', async () => {
  const { app, check, ended } = await host({ edition: '4.0' })
  app.reply('.apk', () => new Response(''))
  await check()
  await app.tap('立即更新')
  expect(app.toast()).toBe('安装升级包失败')
  await app.tap('确定')
  expect(ended).toEqual(['exit'])
})

test.for([0, 1])('iOS leads to the App Store; is_force %i', async is_force => {
  const { app, check } = await host({ edition: '3.9.4', is_force }, 'ios')
  settings.appStoreId = '42'
  onTestFinished(() => void (settings.appStoreId = ''))
  await check()
  expect(app.text().includes('取消')).toBe(!is_force)
  await app.tap('确定')
  expect(phone.opened).toEqual([expect.stringMatching(/^itms-apps:.*id42$/)])
})
