import { showPart } from '@test/app'
import { file, phone } from '@test/phone'
import { expect, test } from 'vitest'
import { h, ref } from 'vue'
import TkiFileManager from './TkiFileManager.vue'

async function picker(device: string) {
  const manager = ref<InstanceType<typeof TkiFileManager>>()
  const results: string[] = []
  const render = () => h(TkiFileManager, { ref: manager, onResult: ({ name }) => results.push(name) })
  return { app: await showPart({ render }, { search: { device } }), open: manager.value!._openFile, results }
}

test('kind 9 picks a video, any other a sound, and leaving gives nothing', async () => {
  const { open, results } = await picker('android')
  phone.willChoose(file('课.mp4', 'video/mp4'))
  phone.willChoose(file('课.mp3', 'audio/mpeg'))
  for (const kind of [9, undefined, 1]) await open(kind)
  expect(phone.choosers).toEqual(['video/*', 'audio/*', 'audio/*'])
  expect(results).toEqual(['课.mp4', '课.mp3'])
})

test('iOS is told, and opens no picker', async () => {
  const { app, open } = await picker('ios')
  await open()
  await app.wait()
  expect(app.text()).toContain('仅支持Android平台')
  expect(phone.choosers).toEqual([])
})
