import { followedBy, isFollowing } from '@server/world/account/follows'
import { memberById } from '@server/world/account/members'
import { COUNSELLOR_IDS } from '@server/world/account/townsfolk'
import { CLIENT, NEWCOMER, showPart, startApp } from '@test/app'
import { describe, expect, test } from 'vitest'
import { h, ref } from 'vue'
import { switchFollow } from '@/features/kit/people/following'
import HomeFollow from './HomeFollow.vue'

const FEED = '/Article/my_attention_article'
const SWITCH = '/Article/attention_operation'

describe('the feed', () => {
  test('25 items come as three pages; only articles take room', async () => {
    const items = Array.from({ length: 25 }, (_, index) => ({ id: index + 1, type: index ? 1 : 2, title: `第${index}篇` }))
    const reply = ({ page }: Record<string, string>) => ({
      code: 1,
      response_data: { count: '25', lists: items.slice((+page! - 1) * 10, +page! * 10) },
    })
    const app = await showPart(HomeFollow, { as: CLIENT, replies: { [FEED]: reply } })
    for (let turn = 0; turn < 4; turn++) await app.scrollToEnd()
    expect(app.requests(FEED).map(({ fields }) => fields.page)).toEqual(['1', '2', '3'])
    expect(app.requests('/my_attention_list')).toHaveLength(1)
    expect(app.all('article')).toHaveLength(24)
    expect(app.text()).toContain('没有更多了~')
  })

  test('a followed shop opens as a visitor sees it', async () => {
    const app = await showPart(HomeFollow, { as: CLIENT })
    await app.tap('静宜的解忧小店')
    expect([app.text(), app.query()?.from_member_id]).toEqual([expect.stringMatching(/^静宜的解忧小店/), '2'])
  })

  test('an author who is unfollowed leaves the strip and the feed', async () => {
    const app = await showPart(HomeFollow, { as: CLIENT })
    await app.tap('互相关注')
    expect(isFollowing(1, 2)).toBe(false)
    expect(app.text()).not.toContain('苏静宜')
  })

  test.for([
    [CLIENT, COUNSELLOR_IDS.at(-1)!],
    [NEWCOMER, 2],
  ] as const)('whom %s follows on another tab comes first', async ([as, id]) => {
    const app = await showPart(() => h(HomeFollow, { away: true }), { as })
    const first = `全部关注 ${memberById(id)!.nickname}`
    expect(app.text()).not.toContain(first)
    await switchFollow(id, true)
    await app.wait()
    expect(app.text()).toContain(first)
  })

  test('a visitor is asked to sign in', async () => {
    const app = await showPart(HomeFollow)
    await app.wait(500)
    expect(app.routes().filter(route => route.includes('login'))).toHaveLength(1)
  })
})

describe('suggestions', () => {
  test('"一键关注", tapped twice, follows all and keeps who was followed before', async () => {
    const app = await showPart(HomeFollow, { as: NEWCOMER })
    const suggested = app.all('.strip li').length
    await app.tap('关注')
    expect(app.toast()).toBe('关注成功')
    const all = app.find('一键关注')
    all.click()
    all.click()
    await app.wait()
    expect([...followedBy(4), ...followedBy(4, 'shop')]).toHaveLength(suggested)
    expect(app.requests(SWITCH)).toHaveLength(suggested)
    expect(app.text()).toContain('关注的人')
  })

  test('whoever has chosen one finds them after a look at the other tab', async () => {
    const away = ref(false)
    const app = await showPart(() => h(HomeFollow, { away: away.value }), { as: NEWCOMER })
    await app.tap('关注')
    expect(app.text()).toContain('一键关注')
    away.value = true
    await app.wait()
    expect(app.text()).toContain('关注的人')
  })

  test('a refused follow is told and marks nobody', async () => {
    const app = await showPart(HomeFollow, { as: NEWCOMER, replies: { [SWITCH]: 'refused' } })
    await app.tap('一键关注')
    expect(app.toast()).toBe('服务繁忙')
    expect(app.text()).not.toContain('已关注')
  })

  test('"换一批" brings others; who follows shops is offered none', async () => {
    const app = await showPart(HomeFollow, { as: CLIENT, replies: { [FEED]: { code: 1, response_data: [] } } })
    const first = app.text()
    await app.tap('换一批')
    expect(app.text()).not.toBe(first)
    expect(app.text()).toContain('您未关注任何人')
    expect(app.text()).not.toContain('小店推荐')
  })
})

describe('the follow list', () => {
  const ROUTE = '/pages/home/follow/follow-list'

  test('it goes on to the first empty page, and unfollowing on the way skips nobody', async () => {
    const app = await startApp(ROUTE, {}, { as: CLIENT })
    for (let turn = 0; turn < 3; turn++) {
      await app.wait(600)
      await app.tap('已关注')
    }
    expect(app.toast()).toBe('取消成功')
    for (let turn = 0; turn < 4; turn++) await app.scrollToEnd()
    expect(app.all('.member')).toHaveLength(9)
    expect(followedBy(1)).toHaveLength(9)
    expect(app.requests('/my_attention_list')).toHaveLength(3)
  })

  test('who was unfollowed on another page leaves it', async () => {
    const app = await startApp(ROUTE, {}, { as: CLIENT })
    await switchFollow(2, false)
    await app.wait()
    expect(app.text()).not.toContain('苏静宜')
  })

  test('refusals are told and leave the rows', async () => {
    const app = await startApp(ROUTE, {}, { as: CLIENT })
    app.mood('refused')
    await app.tap('已关注')
    await app.scrollToEnd()
    expect(app.toast()).toBe('错误：服务繁忙')
    expect(app.all('.member')).toHaveLength(10)
  })
})
