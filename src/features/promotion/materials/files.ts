import { quietly } from '@/core/answers'
import { oneAtATime } from '@/core/taps'
import { outsideAddress } from '@/features/help/update/download'
import { device } from '@/platform/device'
import { agrees, toast, withLoading } from '@/platform/feedback'
import { fileAt, openDocument } from '@/platform/media'
import type { MaterialFile } from './api'

/** A browser may get a file that the app can't fetch. */
async function leaveToBrowser(address: string) {
  if (device.openOutside(address)) return
  const copies = await agrees({ title: '提示', text: '打开失败！是否复制链接到浏览器下载？' })
  if (copies && (await device.copy(address))) void toast('已复制请粘贴到手机浏览器下载')
}

export const openFile = oneAtATime(async ({ file_url, url }: MaterialFile) => {
  const address = file_url || url
  if (!address) return void toast('请先完成资料领取')
  const file = await withLoading('加载中', quietly(fileAt(address)))
  if (!file) return leaveToBrowser(outsideAddress(address))
  await openDocument(file).then(
    () => toast('保存成功'),
    () => toast('暂不支持此类型', { ms: 2000 }),
  )
})
