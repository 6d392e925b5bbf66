import { expect, test } from 'vitest'
import { CLIENT, COUNSELLOR, type Phone, site } from './site'

/** The camera sees this picture. */
const facing = (picture: string) => (page: Phone['page']) =>
  page.addInitScript(async src => {
    const image = Object.assign(new Image(), { src })
    const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 })
    const brush = canvas.getContext('2d')!
    navigator.mediaDevices.getUserMedia = async () => {
      await image.decode()
      setInterval(() => {
        brush.fillStyle = '#fff'
        brush.fillRect(0, 0, 640, 480)
        brush.drawImage(image, 170, 90, 300, 300)
      }, 50)
      return canvas.captureStream()
    }
  }, picture)

test('a printed code leads through the camera to a voucher, and from the album to the same page', async () => {
  const printed = await (await fetch(`${site.url}/local/vouchers`)).text()
  const code = /data:image[^"]+/.exec(printed)![0]

  const client = await site.open('/pages/home/index_new', { as: CLIENT, before: facing(code) })
  await client.tap('更多功能')
  await client.find('扫一扫').last().tap()
  await client.reaches('/pages/Scan/claim')
  await client.type('请输入兑换码', 'QN0001')
  await client.find('领取到账户(0/50)').tap()
  await client.reaches('/pages/min/roll_package/index')
  await client.sees('线下心理沙龙代金券')

  const counsellor = await site.open('/pages/home/index_new', { as: COUNSELLOR })
  await counsellor.tap('更多功能')
  await counsellor.tap('扫一扫')
  const [chooser] = await Promise.all([counsellor.page.waitForEvent('filechooser'), counsellor.find('相册').tap()])
  const buffer = Buffer.from(decodeURIComponent(code.slice(code.indexOf(',') + 1)))
  await chooser.setFiles({ name: 'code.svg', mimeType: 'image/svg+xml', buffer })
  await counsellor.reaches('/pages/Scan/claim')
  await counsellor.sees('领取到账户(1/50)')
  expect(counsellor.requests('couponsInfo')[0]?.fields.id).toBe('1')
})
