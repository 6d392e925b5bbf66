import { expect, test } from 'vitest'
import { CLIENT, site } from './site'

test('the share sheet can be swiped away, and the link that it copies opens the school for a visitor', async () => {
  const phone = await site.open('/pages/home/school_detail?id=1', {
    as: CLIENT,
    before: page => page.context().grantPermissions(['clipboard-read', 'clipboard-write']),
  })
  await phone.tap('分享')
  const { y } = (await phone.find('分享到').boundingBox())!
  await phone.swipe([187, y], [187, y + 150])
  await phone.find('分享到').waitFor({ state: 'detached' })

  await phone.tap('分享')
  await phone.tap('微信好友')
  await phone.sees('链接已复制')
  const [, route] = (await phone.page.evaluate(() => navigator.clipboard.readText())).split('/index.html#')
  expect(route).toBe('/pages/home/school_detail?id=1&from_member_id=1')
  await (await site.open(route)).sees('澜屿国际大学')
})

test('a finger turns the province, not the sheet, and the cities follow', async () => {
  const phone = await site.open('/pages/min/userDetail/index', { as: CLIENT })
  await phone.tap('城市')
  const chosen = phone.page.getByRole('option', { selected: true })
  const [province, city] = await chosen.allInnerTexts()
  const { y } = (await chosen.first().boundingBox())!
  await phone.swipe([60, y + 80], [60, y - 80])
  await expect.poll(() => chosen.first().innerText()).not.toBe(province)
  await expect.poll(() => chosen.nth(1).innerText()).not.toBe(city)
})

test('a filter and a preview take no input while they fade out', async () => {
  const list = await site.open('/pages/home/zixun/index')
  await list.page.locator('.filter-menu .heading').last().tap()
  await list.settle()
  const lastOption = list.page.locator('.filter-menu :is([role=option], footer .btn)').last()
  const secondTapMeets = await lastOption.evaluate(async (option: HTMLElement) => {
    const { x, y, width, height } = option.getBoundingClientRect()
    option.click()
    await new Promise(requestAnimationFrame)
    return document.elementFromPoint(x + width / 2, y + height / 2)?.className
  })
  expect(secondTapMeets, 'neither the option nor the row below it').toContain('filter-menu')

  const school = await site.open('/pages/home/school_detail?id=1')
  await school.tap('查看图片')
  await school.page.locator('.preview').evaluate(async preview => {
    preview.querySelector<HTMLElement>('.close')!.click()
    await new Promise(requestAnimationFrame)
    preview.querySelector('.strip')!.dispatchEvent(new Event('scroll'))
  })
})
