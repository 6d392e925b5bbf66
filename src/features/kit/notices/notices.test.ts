import { onSiteCases, writeOffRequests } from '@server/features/orders/writeOff'
import { memberById } from '@server/world/account/members'
import { CLIENT, COUNSELLOR, NEWCOMER, showPart, type Start } from '@test/app'
import { expect, test } from 'vitest'
import { h, ref, shallowReactive } from 'vue'
import type { BoxName } from './boxes'
import IntegralBox from './IntegralBox.vue'

type Props = InstanceType<typeof IntegralBox>['$props']

async function opened(name: BoxName, given: Props = {}, o: Start = { as: CLIENT }) {
  const box = ref<InstanceType<typeof IntegralBox>>()
  const props = shallowReactive({ ...given })
  const heard: unknown[][] = []
  const hear = (...args: unknown[]) => heard.push(args)
  const listeners = { onModeChange: hear, onSet_Data: hear, onOnEnable: hear, onSetmaskClick: hear, onGetList: hear }
  const app = await showPart(() => h(IntegralBox, { ref: box, ...props, ...listeners }), o)
  async function show() {
    box.value!.onShowBox(name)
    await app.wait()
  }
  await show()
  return { app, box: box.value!, props, heard, show, isOpen: () => app.all('[role=dialog]').length > 0 }
}

test.each<[BoxName, Props, string, number, boolean]>([
  ['user_Modal_new', {}, '确定', 1, false],
  ['user_massage', { info: ['一', '二'] }, '确定', 1, false],
  ['user_massage_currency', {}, '确定', 99, false],
  ['user_massage_currency_jifen', { oKtest: '去看看' }, '去看看', 98, false],
  ['user_massage_kk', { botppg: '9' }, '查看订单', 8, true],
  ['user_massage_tx', {}, '稍后联系', 2, true],
  ['user_massage_tong', { oNtest: '再想想' }, '再想想', 22, false],
  ['user_massage_order', { botppg: 8 }, '结束匹配', 6, true],
  ['user_kj_image', { botppg: 2, isMaskClick: false }, '立即参加活动', 2, true],
  ['user_l_image', { botppg: 86 }, '优惠专区', 86, false],
  ['user_l_22', { botppg: 88 }, '查看', 88, false],
  ['user_l_33', { botppg: 89, info: [{ title: '收益', amount: 1990 }] }, '确定', 89, false],
])('%s with %j: "%s" reports %i and stays; after a tap beside it, open: %s', async (name, props, button, code, stays) => {
  const { app, heard, isOpen } = await opened(name, props)
  await app.tap(button)
  expect([heard, isOpen()]).toEqual([[[code, '']], true])
  await app.tapMask()
  expect(isOpen()).toBe(stays)
})

test('faster matching needs an amount', async () => {
  const { app, heard } = await opened('user_massage_order', { botppg: 6 })
  await app.tap('加速匹配')
  expect([app.toast(), heard]).toEqual(['请输入价格', []])
  await app.type('请输入您愿意增加的金额', '20')
  await app.tap('加速匹配')
  expect(heard).toEqual([[5, '20']])
})

test('the city box closes once a city is saved', async () => {
  const { app, isOpen } = await opened('user_massage_order', { botppg: 11 }, { as: NEWCOMER })
  await app.tap('确定')
  expect([app.toast(), app.requests('/setPerfectAccount')]).toEqual(['请选择城市', []])
  await app.tap('城市')
  await app.tap('确定')
  expect(app.text()).toContain('北京 北京市 东城区')
  await app.tap('确定')
  expect([app.toast(), isOpen(), memberById(4)?.area_name]).toEqual(['提交成功', false, '东城区'])
})

test('"不再提示" tells the server and closes the prompt', async () => {
  const { app, isOpen } = await opened('Modal')
  await app.tap('不再提示')
  expect([app.requests('/cancelPopup').length, isOpen()]).toEqual([1, false])
})

test('a password has six digits or none, and each opening starts from the present one', async () => {
  const { app, props, heard, show } = await opened('Selecgvfdg', { botppg: 97, botpkk: '1234' })
  await app.tap('确定')
  expect([app.toast(), heard]).toEqual(['密码必须为6位数字', []])
  await app.type('请输入密码', '')
  await app.tap('确定')
  props.botpkk = 654321
  await show()
  await app.tap('确定')
  await show()
  await app.tapMask()
  expect(heard).toEqual([['', 97], ['654321', 97], [true]])
})

test('a chosen course comes back whole', async () => {
  const course = { id: 7, title: '好好睡觉', sale_num: 3 }
  const { app, heard, isOpen } = await opened('Selectcourses', { data_list: [{ id: 5, title: '早点起床' }, course] })
  await app.tap('好好睡觉')
  expect([heard, isOpen()]).toEqual([[[course]], false])
})

test('joining a group reports its id and place', async () => {
  const { app, heard, isOpen } = await opened('SelectGroupBuying', { data_list: [{ id: 7 }, { id: 9 }] })
  await app.tap('立即参团', 1)
  expect([heard, isOpen()]).toEqual([[[9, 1, 3]], false])
})

test('a gift is opened once; the next one starts closed; gained points leave by themselves', async () => {
  const { app, box, show, isOpen } = await opened('user_orValue_container')
  await app.tap('点击开启')
  expect(app.text()).toContain('+ 20 Davoder')
  await app.tap('开心收下')
  await show()
  await app.tap('点击开启')
  expect(app.toast()).toBe('暂无可开启的宝箱')
  await app.back()

  box.ShowOrValue(5)
  await app.wait(1000)
  box.ShowOrValue(8)
  await app.wait(700)
  expect(app.text()).toContain('+ 8')
  await app.wait(100)
  expect(isOpen()).toBe(false)
})

test('a write-off asks for the number that the stepper shows, at most what is left', async () => {
  const { app, isOpen } = await opened('xianchang_hexiao', { hexiaoItem: { case_id: 1, zxtimes: 2 } })
  await app.tap('增加核销次数')
  await app.tap('增加核销次数')
  await app.tap('提交')
  expect([writeOffRequests()[0]?.times, app.toast(), isOpen()]).toEqual([2, '申请已提交，请等待对方确认', false])
})

const requested: Start = {
  as: COUNSELLOR,
  world: () => writeOffRequests().push({ id: 5, of: onSiteCases()[0]!, applicant: 1, times: 2, outcome: 'open', remark: '' }),
}

test('one request is decided in the box, several only in the order centre', async () => {
  const { app, props, heard, show } = await opened('xianchang_hexiao', { hexiaotype: 3, shenqingList: [{ id: 5 }] }, requested)
  await app.tap('拒绝')
  await app.tap('关闭')
  await show()
  await app.tap('同意')
  expect([onSiteCases()[0]?.left, heard]).toEqual([4, [[0]]])

  props.shenqingList = [{ id: 6 }, { id: 7 }]
  await show()
  expect(app.all('.btn').map(button => button.textContent)).toEqual(['查看详情'])
})

test('a refusal that the server turned down can be sent again', async () => {
  const { app, heard } = await opened('xianchang_hexiao', { hexiaotype: 5, jujuelist: { id: 5 }, case_id: 1 }, requested)
  await app.tap('提交')
  expect(app.toast()).toBe('请填写拒绝理由')
  await app.type('请填写拒绝理由，拒绝时必填。', '次数不符')
  await app.tap('提交')
  expect([writeOffRequests().at(-1), heard]).toMatchObject([{ outcome: 'refused', remark: '次数不符' }, [[1]]])
})
