import { streamAddresses } from '@server/world/calls/streams'
import { letIn, roomOf } from '@server/world/live/lives'
import { showPart } from '@test/app'
import { expect, onTestFinished, test } from 'vitest'
import { h } from 'vue'
import PlayerPage from './PlayerPage.vue'

test.for([
  ['normal', roomOf(102)!.cover, [true, false]],
  [{ code: 1, info: null }, '/static/live/cover.svg', [true, false]],
  ['refused', undefined, []],
] as const)('with the room record %j, the cover is %s and the host hears %j', async ([getRoomInfoByNmuber, cover, news]) => {
  const heard: unknown[] = []
  const hear = ({ data }: MessageEvent) => heard.push(data.type)
  addEventListener('message', hear)
  onTestFinished(() => removeEventListener('message', hear))

  const page = {
    setup() {
      history.replaceState(null, '', `/index.html?webrtc=${streamAddresses('LiveRoom10000102', 1, 'play').webrtc}`)
      return () => h(PlayerPage)
    },
  }
  const app = await showPart(page, { world: () => void letIn(roomOf(102)!, 1), replies: { getRoomInfoByNmuber } })
  await app.wait(1000)
  expect([app.all('main > img')[0]?.getAttribute('src'), heard]).toEqual([cover, news])
  expect(app.all('video')).toHaveLength(cover ? 1 : 0)
})
