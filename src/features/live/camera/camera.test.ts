import { showPart } from '@test/app'
import { phone } from '@test/phone'
import { participant } from '@test/talking'
import { webRtc } from '@test/webRtc'
import { expect, test } from 'vitest'
import { useCamera } from './camera'

async function start() {
  const app = await showPart(() => '')
  const camera = useCamera(participant('3', 'live'), 'room', { clarities: 3 })
  return { app, camera }
}

test('only the back camera has a torch, and it is dark after every turn', async () => {
  const { app, camera } = await start()
  await camera.open()
  await camera.toggleTorch()
  expect([app.toast(), camera.torch]).toEqual(['后置才能使用闪光灯', false])
  await camera.flip()
  await camera.toggleTorch()
  await camera.toggleMirror()
  expect([camera.torch, webRtc.camera()]).toMatchObject([true, { facingMode: 'environment', torch: true }])
  await camera.flip()
  await camera.flip()
  expect([camera.torch, webRtc.camera()?.torch]).toEqual([false, undefined])
})

test('a higher clarity takes a larger picture, which can be zoomed further', async () => {
  const { camera } = await start()
  expect([camera.clarities, camera.largestZoom]).toEqual([['标清画质', '高清画质', '超清画质'], 0])
  await camera.open()
  const standard = camera.largestZoom
  await camera.setClarity(2)
  expect([webRtc.camera()?.height, webRtc.devices().length]).toEqual([720, 2])
  expect(camera.largestZoom).toBeGreaterThan(standard)
})

test('the device that was chosen last is in use, with the volume that was set, and off is off', async () => {
  const { camera } = await start()
  await camera.open()
  await Promise.all([camera.choose('camera', 'one'), camera.choose('camera', 'two'), camera.setVolume(30)])
  expect([webRtc.camera()?.deviceId, webRtc.devices(), webRtc.effects()]).toEqual([
    { exact: 'two' },
    ['audio', 'video'],
    expect.arrayContaining(['audio']),
  ])
  await camera.turnOff(true)
  await camera.choose('camera', 'one')
  await camera.reopen()
  expect([webRtc.devices(), camera.off]).toEqual([['audio'], true])
  phone.permissions.camera = 'refused'
  await camera.turnOff(false)
  expect(camera.off).toBe(true)
})

test('a turn that fails is told and taken back', async () => {
  const { app, camera } = await start()
  await camera.open()
  phone.permissions.camera = 'refused'
  await camera.flip()
  expect([app.toast(), camera.front]).toEqual(['需要摄像头权限', true])
})

test('no control opens a device once the camera is closed, nor does a late permission', async () => {
  const { camera } = await start()
  let grant!: (verdict: 'granted') => void
  phone.permissions.camera = new Promise(done => (grant = done))
  const opening = camera.open()
  camera.close()
  grant('granted')
  await Promise.all([camera.flip(), camera.toggleTorch(), camera.setZoom(2), camera.reopen()])
  expect([await opening, webRtc.devices()]).toEqual([false, []])
})
