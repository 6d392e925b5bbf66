import { onScopeDispose, reactive } from 'vue'
import { quietly } from '@/core/answers'
import { type LocalFile, type Off, same } from '@/platform/basics'
import { device } from '@/platform/device'
import { agrees, toast } from '@/platform/feedback'
import { http } from '@/platform/http'
import { onLocalServer } from '@/platform/settings'
import { latestRelease } from './release'
import { isNewer } from './versions'

const isTrusted = (url: string) => /^https:\/\//i.test(url) || (onLocalServer() && /^\/\w/.test(url))
const accepts = (text: string, cancel?: false) => agrees({ title: '提示', text, cancel })

export function useUpdate() {
  const dialog = reactive({
    visible: false,
    compulsory: false,
    edition: '',
    url: '',
    lines: [] as string[],
    downloading: false,
    progress: 0,
  })
  let installFailed = false
  let letSleep: Off | undefined
  onScopeDispose(() => letSleep?.())

  /** `announce`: also says when there is nothing new. */
  async function checkVersionClick(announce: boolean) {
    const ios = device.platform === 'ios'
    const release = await latestRelease({ type: ios ? 2 : 1, version_number: device.version, device: device.platform })
    if (!release) return void (announce && toast('暂时无法检查更新，请稍后再试'))
    const edition = String(release.edition ?? '')
    if (!isNewer(edition, device)) return void (announce && toast('暂无更新'))

    const forced = same(release.is_force, 1)
    if (ios) {
      if ((await accepts('有新的版本发布，是否继续更新？', forced ? false : undefined)) && !device.openAppStore())
        void toast('暂无下载地址')
      return
    }
    const onWifi = device.network() === 'wifi'
    if (!onWifi && !(await accepts('有新的版本发布，检测到您目前非Wifi连接,是否继续更新？', false))) return
    const lines = (release.content || '解决了一些已知问题').split('\\n')
    Object.assign(dialog, { visible: !installFailed, compulsory: forced || !onWifi, edition, url: release.url ?? '', lines })
  }

  async function install(file: LocalFile) {
    try {
      await device.install(file)
      device.restart()
    } catch {
      installFailed = true
      void toast('安装升级包失败')
      if (await accepts('安装升级包失败', false)) device.exit()
    }
  }

  async function onSureClick() {
    if (dialog.downloading) return
    if (!isTrusted(dialog.url)) return toast('升级包地址不安全，已取消下载')
    Object.assign(dialog, { downloading: true, progress: 0 })
    letSleep = device.keepAwake()
    const reply = await quietly(http.download(dialog.url, percent => (dialog.progress = percent)))
    letSleep()
    dialog.downloading = false
    if (reply?.status !== 200) return toast('下载失败，请重试')
    dialog.visible = false
    await install(reply.file)
  }

  return { dialog, checkVersionClick, onSureClick }
}
