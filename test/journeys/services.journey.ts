import { expect, test } from 'vitest'
import { ANCHOR, NEWCOMER, site } from './site'

test('a visitor swipes to all counsellors, and a quickly typed text is searched whole', async () => {
  const phone = await site.open('/pages/home/MyConsultingRoom/MyConsultingRoom', {
    before: page => page.route('**/Website/banner', route => route.fulfill({ json: { code: 1, response_data: { count: 0 } } })),
  })
  await phone.sees('立即免费预约，匹配你的咨询师')
  await phone.swipe([340, 150], [30, 150])
  await phone.sees('服务人次')
  await phone.page.getByPlaceholder('搜索你感兴趣的咨询师').pressSequentially('航天飞机', { delay: 20 })
  await phone.sees('没有找到“航天飞机”的结果')
  await expect.poll(() => phone.requests('/Subscribe/get_subscribe_list').at(-1)?.fields.keywords).toBe('航天飞机')
})

test("a script in a service's description runs nothing", async () => {
  const counsellor = await site.open('/pages/counsel/releaseCounsel/index', { as: ANCHOR })
  await site.post('/rest/2.0/subscribe/subscribe/add_subscribe', {
    access_token: String(await counsellor.stored('access_token')),
    id: '1007',
    type: '2',
    title: '小院面谈',
    price: '60000',
    c_class_id: '11',
    mobile: '13900001111',
    description: '<p>欢迎来坐坐</p><img src="/static/logo.svg" onload="window.ran = 1"><script>window.ran = 1</script>',
  })
  const phone = await site.open('/pages/counsel/offlineCounsel/offlineCounselDetail?id=1007', { as: NEWCOMER })
  await phone.sees('欢迎来坐坐')
  await phone.sees('139****111')
  await phone.page.waitForFunction(() => document.querySelector<HTMLImageElement>('.rich-text img')?.complete)
  expect(await phone.page.evaluate(() => 'ran' in window)).toBe(false)
})
