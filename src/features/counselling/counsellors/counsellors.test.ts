import { PACKAGE, PROFILE, SERVICE } from '@/features/kit/routes/openProfile'
import { isFollowing } from '@server/world/account/follows'
import { affiliations } from '@server/world/stores/affiliations'
import { ANCHOR, CLIENT, showPart } from '@test/app'
import { expect, test, vi } from 'vitest'
import { h, reactive, ref } from 'vue'
import type { CounsellorServiceRow } from './api'
import { pricesOf, serviceTarget } from './cardRules'
import Faculty from './Faculty.vue'
import MemberTj from './MemberTj.vue'
import NewConsultList from './NewConsultList.vue'
import PeopleList from './PeopleList.vue'
import type { AffiliationRow } from '@/features/stores/affiliation/api'
import ZixunListNew from './ZixunListNew.vue'

const row: CounsellorServiceRow = {
  id: 7,
  member_id: 2,
  member: { member_id: 2, name: '苏静宜', grade: 9 },
  title: '好眠',
  price: 9900,
  price_new: 8000,
  price_now: '19.99',
  is_type: 2,
}

test.each([
  [{}, {}, [SERVICE, { id: 7 }]],
  [{ type_type: '71', istype: 1000 }, {}, [PROFILE, { member_id: 2, tab_index: 3 }]],
  [{ istype: 1000, isPackage: 2 }, {}, [PACKAGE, { id: 7, zone: 1 }]],
  [{ isPackage: 2, navigate: 2 }, {}, [PACKAGE, { id: 7 }]],
  [{ navigate: 2 }, {}, [SERVICE, { relatives: 1, id: 7, price_new: 8000 }]],
  [{ navigate: 3, qingan_id: 4 }, {}, [SERVICE, { relatives: 2, id: 7, price_new: 1999, zone: 1, qingan_id: 4 }]],
  [{ navigate: 888 }, { is_type: 1 }, [SERVICE, { id: 7, from_member_id: 1, listener_id: 1, open_type: 2 }]],
  [{ navigate: 888, istype: 888 }, {}, [PACKAGE, { id: 7, from_member_id: 1, listener_id: 1 }]],
  [{ navigate: 888, istype: 999 }, {}, [PACKAGE, { id: 7, from_member_id: 1 }]],
  [{ navigate: 888, istype: 6 }, {}, undefined],
  [{ navigate: 888, istype: 888 }, { is_type: 3 }, undefined],
])('where a service card leads: %o %o', (mode, own, target) => {
  expect(serviceTarget({ ...row, ...own }, mode, 1)).toEqual(target)
})

test.each([
  [1, 9900, { now: '99.00' }],
  [2, 20_000, { now: '80.00' }],
  [2, 20_001, { now: '80.00', former: '200' }],
  [3, '0.00', { now: '19.99' }],
  [3, '59.00', { now: '19.99', former: '59.00' }],
])('prices in layout %i with the list price %s', (layout, price, shown) => {
  expect(pricesOf({ ...row, price }, layout)).toEqual(shown)
})

test('a service card leaves out what is missing, and its badge opens the levels alone', async () => {
  const tag_arr = ['青少年厌学问题', '失眠', '焦虑', '孤独'].map(tag_name => ({ tag_name }))
  const bare = {
    ...row,
    tag_arr: '' as const,
    help_count: '0',
    member: { name: '新人', grade: 25, avgscore: '0.00', sale_time: '-' },
  }
  const app = await showPart(() => h(ZixunListNew, { data_list: [{ ...row, id: 1002, tag_arr }, bare] }))
  expect(app.all('li').map(card => card.textContent)).toEqual(['苏静宜 元¥99.00好眠青少年厌...失眠焦虑', '新人¥99.00好眠其他...'])

  await app.tap('等级 元')
  expect([app.routes().slice(1), app.text()]).toEqual([['/pages/new_counsel/consult/dj'], expect.stringMatching(/^等级规则/)])
  await app.back()
  await app.tap('好眠')
  expect([app.route(), app.text()]).toEqual([SERVICE, expect.stringContaining('陪你走出情绪低谷¥650')])
})

test('a teacher is followed and unfollowed without opening the card', async () => {
  const data_list = reactive([{ id: 110, name: '唐婉秋', is_attention: 0 }])
  const app = await showPart(() => h(ZixunListNew, { data_list, navigate: 13 }), { as: CLIENT })
  await app.tap('+ 关注')
  expect([app.toast(), isFollowing(1, 110)]).toEqual(['关注成功', true])
  await app.tap('已关注')
  expect(isFollowing(1, 110), 'the second half of a double tap').toBe(true)
  await app.wait(600)
  await app.tap('已关注')
  expect([app.toast(), isFollowing(1, 110)]).toEqual(['取消关注成功', false])
  expect(app.routes()).toHaveLength(1)
  await app.tap('唐婉秋')
  expect(app.text()).toContain('名片唐婉秋')
})

test.each([
  [{ type_type: 2, type_y: 999 }, SERVICE, { type_y: '999' }, '陪你走出情绪低谷免费', 2],
  [{ type_type: 199, store_id_t: 1, sss_sss: 777 }, PROFILE, { store_id: '1', sss_sss: '777', isfalg: '9' }, '名片苏静宜', 1],
  [{ type_type: 444, data_list: [{ ...row, id: 7 }] }, PROFILE, { tab_index: '3' }, '名片周远', 2],
  [{}, PROFILE, { store_id: '', sss_sss: '', tab_index: '3' }, '名片苏静宜', 2],
])('where a compact card leads: %o', async (mode, route, query, shown, depth) => {
  const app = await showPart(() => h(NewConsultList, { data_list: [{ ...row, id: 1002 }], ...mode }))
  await app.tap('苏静宜')
  expect([app.route(), app.query(), app.routes().length]).toMatchObject([route, query, depth])
  expect(app.text()).toContain(shown)
})

test.each([
  [1, '未知', '已关注', 'onAddAttention', '苏静宜'],
  [2, '未知', '关注', 'onAddAttention', '苏静宜'],
  [3, '解忧小店', '已关注', 'onShopaddAttention', '苏静宜'],
  [4, '苏静宜', '了解更多', 'onRoomaddAttention', '周远'],
])('strip %i reports its button and opens the profile', async (istype, name, button, event, opened) => {
  const cell = { id: 7, member_id: 2, name: '苏静宜', shop_name: '解忧小店', is_att: 1, is_attention: 2 }
  const heard = vi.fn()
  const app = await showPart(() => h(MemberTj, { data_list: [cell], istype, [event]: heard }))
  await app.tap(button)
  expect(heard.mock.calls).toEqual([[cell, 0]])
  await app.tap(name)
  expect(app.text()).toContain(`名片${opened}`)
})

test('teachers alternate between the two rows of the faculty', async () => {
  const items = [...'甲乙丙丁戊'].map((name, id) => ({ id, name }))
  const app = await showPart(() => h(Faculty, { items, itemWidth: 240 }))
  expect(app.all('.rows > *').map(line => line.textContent)).toEqual(['甲丙戊', '乙丁'])
})

test.each([
  [ANCHOR, '同意', '操作成功', 2, 0],
  [ANCHOR, '拒绝', '操作成功', 3, 0],
  [CLIENT, '同意', '申请不存在', 1, 1],
])('an application leaves the list only when the server has decided it: %s %s', async (as, button, told, status, left) => {
  const rows = ref<AffiliationRow[]>([{ id: 1, member_id: 108, status: 1 }])
  const onDecided = () => (rows.value = [])
  const app = await showPart(() => h(PeopleList, { rows: rows.value, onDecided }), { as })
  await app.tap(button)
  if (button === '拒绝') await app.tap('确定')
  expect([app.toast(), affiliations()[0]!.status, rows.value.length]).toEqual([told, status, left])
})
