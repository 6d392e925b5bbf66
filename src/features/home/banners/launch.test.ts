import { bannersByType } from '@server/features/home/banners'
import server from '@server/index'
import { CLIENT, startApp } from '@test/app'
import { describe, expect, test } from 'vitest'
import { pages } from '@/platform/pages'
import { HOME, LAUNCH } from '@/platform/pageTable'
import { storage } from '@/platform/storage'

const advertTo = (url: string) => () => void (bannersByType()[3] = [{ thumb: '/sample/poster/1.svg', url }])

test.for(['normal', 'offline'] as const)('untouched, with a server that is %s, the home tab follows after 3 s', async mood => {
  const app = await startApp(undefined, {}, { mood })
  await app.back()
  await app.wait(2900)
  expect(app.route()).toBe(LAUNCH)
  await app.wait(100)
  expect(app.routes()).toEqual([HOME])
})

test('without adverts it follows at once, and a first start forgets the chosen main page', async () => {
  const app = await startApp(undefined, {}, { world: () => (bannersByType()[3] = []), stored: { page_Setup: 2 } })
  expect([app.route(), storage.get('page_Setup')]).toEqual([HOME, undefined])
})

test('an advert opens its page and stays there; the way back leads home', async () => {
  const app = await startApp(undefined, {}, { world: advertTo('/pages/face/face') })
  await app.tap('查看详情')
  await app.wait(4000)
  expect(app.route()).toBe('/pages/face/face')
  await app.back()
  expect(app.routes()).toEqual([HOME])
})

test('an advert that leads nowhere leads home', async () => {
  const app = await startApp(undefined, {}, { world: advertTo('') })
  await app.tap('查看详情')
  expect(app.routes()).toEqual([HOME])
})

describe.for([
  [5, '/pages/new_class/index', '/pages/course/courseDetail/index'],
  [8, '/pages/home/MyConsultingRoom/MyConsultingRoom', '/pages/min/ConsultationDiscounts/ConsultationDiscounts'],
] as const)('the advert of type %i, over %s', ([type, tab, target]) => {
  test('shows to whoever comes from its address', async () => {
    const app = await startApp(HOME, {}, { as: CLIENT })
    const reply = await server.fetch(new Request(`http://local/local/adverts/${type}`))
    expect(reply.headers.get('location')).toBe(`/index.html#${tab}`)
    pages.relaunch(tab)
    await app.wait(300)
    await app.tap('查看活动')
    expect(app.route()).toBe(target)
  })

  test('shows to nobody else', async () => {
    const app = await startApp(tab, {}, { as: CLIENT })
    await app.wait(300)
    expect(app.all('[role=dialog]')).toEqual([])
  })
})
