import { placeIn } from '@server/world/kit/regions'
import { showPart, type Start } from '@test/app'
import { phone } from '@test/phone'
import { describe, expect, test } from 'vitest'
import { h, ref } from 'vue'
import { storage } from '@/platform/storage'
import FilterMenu from '@/ui/FilterMenu.vue'
import type { Filters } from '@/ui/filters'
import { citiesMatching } from './cities'
import CitySelect from './CitySelect.vue'
import MpvueCityPicker from './MpvueCityPicker.vue'
import { useRegionFilter } from './regionFilter'

async function opened(picker: typeof CitySelect | typeof MpvueCityPicker, event: string, start?: Start, props = {}) {
  const open = ref(true)
  const heard: unknown[] = []
  const listeners = {
    [event]: (choice: unknown) => heard.push(choice),
    'onUpdate:modelValue': (is: boolean) => (open.value = is),
  }
  const app = await showPart(
    () => [
      h('button', { onClick: () => (open.value = true) }, '打开'),
      h(picker, { modelValue: open.value, ...props, ...listeners }),
    ],
    start,
  )
  async function tap(...texts: string[]) {
    for (const text of texts) await app.tap(text)
  }
  return { app, heard, tap }
}

describe('region picker', () => {
  const open = (start?: Start) => opened(MpvueCityPicker, 'onOnConfirm', start)

  test('starts at the first regions, and a turn loads only what lies below it', async () => {
    const { app, heard, tap } = await open()
    await tap('确定', '打开', '大兴区', '浙江', '宁波市', '鄞州区', '确定')
    const { province_id, city_id, area_id } = placeIn('宁波', '鄞州')
    expect(heard).toEqual([
      { label: '北京-北京市-东城区', value: [0, 0, 0], selectCity: [1, 2, 3] },
      { label: '浙江-宁波市-鄞州区', value: [10, 1, 2], selectCity: [province_id, city_id, area_id] },
    ])
    const asked = app.requests('/Website/get_region').map(({ fields }) => Number(fields.id))
    expect(asked).toEqual([0, 1, 2, province_id, placeIn('杭州').city_id, city_id])
  })

  test('opens at the region that is chosen already, also after another was looked at', async () => {
    const { province_id, city_id, area_id } = placeIn('宁波', '鄞州')
    const chosen = [String(province_id), city_id, area_id]
    const { heard, tap } = await opened(MpvueCityPicker, 'onOnConfirm', {}, { chosen })
    await tap('天津', '取消', '打开', '确定')
    expect(heard).toMatchObject([{ label: '浙江-宁波市-鄞州区' }])
  })

  test('never reports one province with the cities of another', async () => {
    const { app, heard, tap } = await open()
    let answerLate = (_: object) => {}
    app.reply('/Website/get_region', () => new Promise<object>(done => (answerLate = done)))
    await tap('天津', '确定')
    app.reply('/Website/get_region', 'normal')
    await tap('河北')
    answerLate({ code: 1, response_data: { lists: [{ id: 99, name: '天津市' }] } })
    app.reply('/Website/get_region', 'offline')
    await tap('山西', '确定')
    expect(heard).toMatchObject([{ label: '河北-石家庄市-长安区' }])
  })

  test('can be loaded again after a lost connection, and a province without cities stands alone', async () => {
    const { app, heard, tap } = await open({ mood: 'offline' })
    await tap('确定')
    app.mood('normal')
    await tap('加载失败，点击重试')
    app.mood('bare')
    await tap('天津', '确定')
    expect(heard).toEqual([{ label: '天津- - ', value: [1, 0, 0], selectCity: [placeIn('天津').province_id, 0, 0] }])
  })
})

test('the region filter keeps its city while another province is only browsed', async () => {
  const chosen = ref<Filters>({})
  const app = await showPart({
    setup() {
      const { entry } = useRegionFilter()
      return () =>
        h(FilterMenu, { entries: [entry.value], modelValue: chosen.value, 'onUpdate:modelValue': next => (chosen.value = next) })
    },
  })
  for (const text of ['地区', '河北', '唐山市', '唐山市', '浙江']) await app.tap(text)
  await app.tapMask()
  const { province_id, city_id } = placeIn('唐山')
  expect(chosen.value).toEqual({ province_id, city_id })
  for (const text of ['唐山市', '不限']) await app.tap(text)
  expect(chosen.value).toEqual({ province_id: 0, city_id: 0 })
})

describe('city chooser', () => {
  const open = (start?: Start) => opened(CitySelect, 'onBack_city', start)
  const stored = [{ id: 7, name: '旧城', py: 'jiucheng', forms: 'jc,(老)城' }]

  test('"sh" finds 上海, which stands once among the recent cities after two choices', async () => {
    const { app, heard, tap } = await open()
    await app.type('中文/拼音/首字母', 'sh')
    expect(app.text()).not.toMatch(/北京|当前定位/)
    await tap('上海', '打开', '杭州', '打开', '上海', '打开')
    expect(app.text()).toContain('最近访问上海杭州A')
    await tap('返回')
    expect([heard[0], heard.at(-1)]).toEqual([{ city: '上海', area_id: placeIn('上海').city_id }, 'no'])
  })

  test.each([
    [' jiu ', 1],
    ['jc', 1],
    ['(老', 1],
    ['JIU', 0],
    ['cheng', 0],
  ])('"%s" finds %i', (typed, count) => expect(citiesMatching(stored, typed)).toHaveLength(count))

  test.each([
    [undefined, '0', '鞍山'],
    [{ ver_no: '3', city: [] }, '0', '鞍山'],
    [{ ver_no: '2', city: stored }, '2', '鞍山'],
    [{ ver_no: '3', city: stored }, '3', '旧城'],
  ])('with %o stored it asks for version %s and shows %s', async (citys_list, ver_no, first) => {
    const { app } = await open({ stored: { citys_list } })
    expect(app.requests('/Website/city_list')[0]!.fields.ver_no).toBe(ver_no)
    expect(app.text()).toContain(first)
    expect(JSON.stringify(storage.get('citys_list'))).toContain(first)
  })

  test('locating reports the city, with area 0 where the server knows none; a refusal reports nothing', async () => {
    const { app, heard, tap } = await open()
    await tap('重新定位', '打开')
    app.reply('/Website/adcode', 'refused')
    await tap('重新定位', '打开')
    phone.permissions.location = 'refused'
    await tap('重新定位')
    expect(heard).toEqual([
      { city: '北京市', area_id: 2 },
      { city: '北京市', area_id: 0 },
    ])
  })
})
