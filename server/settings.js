// Runs after public/settings.js when the app talks to the local server: adds what only that has, and marks it as present.
Object.assign(globalThis.settings, {
  demoVideo: '/sample/video/0.webm',
  weChatAuthorisation: '/local/wechat',
  androidDownload: '/files/release/quarnivox.apk',
})
globalThis.settings.subsidyScene.music = '/sample/audio/1.wav'
globalThis.settings.depositScene.music = '/sample/audio/2.wav'
globalThis.localServer = true
