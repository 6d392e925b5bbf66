import { showPart } from '@test/app'
import { file, phone, picture } from '@test/phone'
import { expect, onTestFinished, test, vi } from 'vitest'
import { h, reactive } from 'vue'
import { pages } from '@/platform/pages'
import PictureGrid from './PictureGrid.vue'

async function grid(props: object = {}, addresses: string[] = []) {
  const form = reactive({ addresses, uploading: false })
  const app = await showPart(() =>
    h(PictureGrid, {
      ...props,
      modelValue: form.addresses,
      'onUpdate:modelValue': next => (form.addresses = next),
      'onUpdate:uploading': busy => (form.uploading = !!busy),
    }),
  )
  const contents = () => Promise.all(form.addresses.map(async address => (await fetch(address)).text()))
  return { app, form, contents }
}

test('an album pick is stored in its order, up to the limit; removing makes room', async () => {
  const { app, contents } = await grid({ limit: 3 })
  phone.willChoose(...['a', 'b', 'c', 'd'].map(name => picture(`${name}.jpg`)))
  await app.tap('添加图片')
  expect(await contents()).toEqual(['a.jpg', 'b.jpg', 'c.jpg'])
  expect(app.text()).not.toContain('添加图片')

  await app.tap('查看图片', 1)
  expect(app.text()).toContain('2 / 3')
  await app.back()
  await app.tap('删除图片', 1)
  expect(await contents()).toEqual(['a.jpg', 'c.jpg'])
  expect(app.text()).toContain('添加图片')
})

test.for([
  ['offline', '网络连接失败'],
  ['garbage', '上传失败'],
  ['refused', '服务繁忙'],
] as const)('an upload to a server that is %s adds no address, and can be tried again', async ([mood, told]) => {
  const { app, form, contents } = await grid()
  app.mood(mood)
  phone.willChoose(picture())
  await app.tap('添加图片')
  expect([app.toast(), form]).toEqual([told, { addresses: [], uploading: false }])
  app.mood('normal')
  await app.tap('重新上传')
  expect(await contents()).toEqual(['photo.jpg'])
})

test('a picture removed on its way never arrives', async () => {
  const { app, form } = await grid()
  let arrive = (_: object) => {}
  app.reply('/file/file/upload', () => new Promise(done => (arrive = done)))
  phone.willChoose(picture())
  await app.tap('添加图片')
  expect([app.text().includes('50%'), form.uploading]).toEqual([true, true])
  await app.tap('删除图片')
  arrive({ response_data: { file: '/late.jpg' } })
  await app.wait()
  expect(form).toEqual({ addresses: [], uploading: false })
})

test('the phone keeps no chosen picture that is stored, removed or left', async () => {
  const { app } = await grid()
  const gives = vi.spyOn(URL, 'createObjectURL')
  const takes = vi.spyOn(URL, 'revokeObjectURL')
  onTestFinished(() => [gives, takes].forEach(spy => spy.mockRestore()))
  const held = () => {
    const back = takes.mock.calls.flat()
    return gives.mock.results.filter(({ value }) => !back.includes(value as string)).length
  }
  phone.willChoose(picture())
  await app.tap('添加图片')
  expect([gives.mock.calls.length, held()]).toEqual([1, 0])

  app.mood('offline')
  phone.willChoose(picture('a.jpg'), picture('b.jpg'))
  await app.tap('添加图片')
  expect(held()).toBe(2)
  await app.tap('删除图片', 1)
  expect(held()).toBe(1)
  pages.relaunch('/pages/min/setting/index')
  await app.wait(1000)
  expect(held()).toBe(0)
})

test('only what was cropped is sent', async () => {
  const { app, contents } = await grid({ crop: { width: 200, height: 200 } })
  phone.willChoose(picture(), picture())
  await app.tap('添加图片')
  await app.tap('取消')
  await app.tap('确定')
  expect(await contents()).toEqual(['painted'])
})

test('nothing is sent without permission, without a choice, or for what is no picture', async () => {
  let allowed = false
  const { app } = await grid({ before: () => allowed })
  await app.tap('添加图片')
  expect(phone.choosers).toEqual([])
  allowed = true
  await app.tap('添加图片')
  phone.willChoose(file('notes.txt', 'text/plain'))
  await app.tap('添加图片')
  expect(app.toast()).toBe('不支持该文件格式')
  expect(app.requests('/upload')).toEqual([])
})
