// Read at every start: change it without a new build. What each entry means stands in src/platform/settings.ts.
globalThis.settings = {
  baseurl: '',
  shareUrl: '',
  apihost: '/rest/2.0',
  apihost_somnara: '/admin/api',
  apihost_somnara_Live: '/admin',
  apihost_somnara_uniapp: '/push',
  apihost_rozavod: '/sister/Api',
  websocket: '/socket/orders',

  device: 'android',
  version: '3.9.3',
  build: 393,

  loginBanner: '/static/login-banner.svg',
}
