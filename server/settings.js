// Follows public/settings.js wherever the local server stands behind the app: what only it has, and that it is there.
Object.assign(globalThis.settings, {
  demoVideo: '/sample/video/0.webm',
  weChatAuthorisation: '/local/wechat',
  androidDownload: '/files/release/quarnivox.apk',
})
globalThis.settings.subsidyScene.music = '/sample/audio/1.wav'
globalThis.settings.depositScene.music = '/sample/audio/2.wav'
globalThis.localServer = true
