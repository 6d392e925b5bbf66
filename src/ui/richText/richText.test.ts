import { showPart } from '@test/app'
import { phone } from '@test/phone'
import DOMPurify from 'dompurify'
import { expect, onTestFinished, test, vi } from 'vitest'
import { h } from 'vue'
import RichText from '../RichText.vue'

const show = (html: string) => showPart(() => h(RichText, { html }))

test.each([
  ['<h2>睡眠</h2><p>先<b>呼吸</b></p>', '<h2>睡眠</h2><p>先<b>呼吸</b></p>'],
  ['<p>好</p><script>1</script><style>*{color:red}</style><object></object><b onclick="1">好</b>', '<p>好</p><b>好</b>'],
  ['<form><input name="pin"><button>付款</button></form>', '付款'],
  ['<x-a><x-b><img src="/a.png" onerror="1" width="900"></x-b></x-a>', '<img src="/a.png" loading="lazy" alt="">'],
  ['<a href=" jaVascript:1" target="_top">点</a>', '<a>点</a>'],
  [
    '<div class="title">睡眠</div><div class="info shade">好</div><span class="infoLink" link="javascript:1">点</span>',
    '<div class="part-title">睡眠</div><div>好</div><span>点</span>',
  ],
  ['<p class="shade" id="app" style="position:fixed;margin-top:-9px;color:red">字</p>', '<p style="color: red;">字</p>'],
])('%s is cleaned', async (html, shown) => {
  const app = await show(html)
  expect(app.all('.rich-text')[0]!.innerHTML).toBe(shown)
})

test('where the cleaner lets everything through, only the words are shown', async () => {
  const careless = vi.spyOn(DOMPurify, 'sanitize').mockImplementation(html => {
    const template = Object.assign(document.createElement('template'), { innerHTML: html })
    return template.content as never
  })
  onTestFinished(() => careless.mockRestore())
  const app = await show('<p onclick="1">你好</p>')
  expect(app.all('.rich-text')[0]!.innerHTML).toBe('你好')
})

test('a link opens a page of the app or a web address, and nothing else', async () => {
  const app = await show(
    '<a href="/elsewhere">甲</a><a href="ftp://example.com">乙</a><a href="https://example.com/">丙</a><a href="/pages/min/shield/shield?a=1&amp;b=2">丁</a><span link="https://example.com/2">戊</span>',
  )
  for (const link of '甲乙丙戊丁') await app.tap(link)
  expect(phone.opened).toEqual(['https://example.com/', 'https://example.com/2'])
  expect([app.routes().length, app.query()]).toEqual([2, { a: '1', b: '2' }])
})

test('a phone number is dialled, and nothing says that it can’t be', async () => {
  const app = await show('<a href="tel:12356">12356</a>')
  await app.tap('12356')
  expect([phone.opened, app.toast()]).toEqual([['tel:12356'], undefined])
})
