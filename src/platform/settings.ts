/** What differs from one installation to the next; the values stand in public/settings.js. */
export interface Settings {
  /** The browser edition's address, with which share links begin. Empty: where the app runs. */
  baseurl: string
  /** The REST host's root, base of the share sheet's default link. Empty: where the app runs. */
  shareUrl: string
  /** REST API */
  apihost: string
  /** Main API */
  apihost_somnara: string
  /** Live API */
  apihost_somnara_Live: string
  /** IM mirror API */
  apihost_somnara_uniapp: string
  /** The host to which an iPhone sends a work's video. Empty: where the app runs. */
  videoHost: string
  /** The sister service's API */
  apihost_rozavod: string
  /** The API host's WebSocket */
  websocket: string
  /** The messaging service's WebSocket, and the app's id there. */
  imSocket: string
  SDKAPPID: number
  /** The member ids of the customer service, and of the owner of every card-reading group. */
  serviceAccount: string
  readingAccount: string
  /** In whose name the servers speak. A live room obeys control texts from nobody else. */
  SYSTEM_ACCOUNT: string
  /** The member ids of the anchors who always have the live cart. */
  cartAnchors: string[]
  /** Played in a loop while a call comes in. */
  ringTone: string
  /** What a caller hears until the other end answers. */
  ringBackTone: string
  /** The WebSocket over which the members of a call or room find each other. */
  rtcSocket: string
  /** The WebSocket that brings push notices while a tab is open. Empty: none come. */
  pushSocket: string
  /** Keeps each class's whiteboard. */
  whiteboard: string
  /** STUN and TURN servers. Without any, sound and picture get through only within one network. */
  iceServers: RTCIceServer[]

  /** The servers' time zone, such as "Asia/Shanghai". Empty: the phone's. */
  timeZone: string
  device: 'android' | 'ios'
  /** The installed version's name and build number. */
  version: string
  build: number
  /** The app's id in the App Store. */
  appStoreId: string
  /** The link of the customer-service chat in WeChat. Empty: there is none. */
  customerServiceLink: string
  /** A map that marks a place; {latitude} and {longitude} (WGS-84) and {name} are filled in. */
  mapLink: string

  /** On the floating buttons of three tabs: to the points tasks, to a new article, to the customer service. */
  pointsIcon: string
  writingIcon: string
  serviceIcon: string
  /** On the counsellors' cards: beside a quoted review, and before the faculty's heading. */
  reviewOrnament: string
  facultyIcon: string
  /** The business card's background, and the headings of its two columns. */
  cardPoster: string
  cardTagsHeading: string
  cardGroupsHeading: string
  /** The pictures of the levels page. */
  levelRules: string
  gradeTableHeader: string
  activityRules: string
  sisterActivityRules: string
  secondLevelMember: string
  /** The referral poster's background, and the picture on its share button. */
  referralPoster: string
  referralShareIcon: string
  /** In the empty places for one's own codes: WeChat, WeChat Pay, Alipay. */
  contactCodeSlot: string
  weChatPayCodeSlot: string
  alipayCodeSlot: string
  /** Behind the poster of a forwarded article. */
  forwardPoster: string
  /** The picture with which a new article starts. */
  articleCover: string
  /** The one order that the bare payment screen pays. */
  fixedOrderNumber: string
  /** At the top of a bargain. */
  bargainScene: string
  /** Behind the poster offered after a gift of membership; on the card with which a coupon is given in a chat. */
  giftPoster: string
  /** On the pages of a material: over its tasks, beside each of them, the headings, and the two states of the claim button. */
  materialPictures: Record<
    'tasks' | 'signIn' | 'share' | 'contents' | 'files' | 'activity' | 'contact' | 'claim' | 'notYet',
    string
  >
  couponCard: string
  /** The three places of an advertisement, in their order. */
  advertAreas: string[]
  /** What comes with a practical course, for everybody else and for members of the sister service. */
  practicalRights: string
  sisterPracticalRights: string
  /** Beside a course's document, and behind a member's certificate grade. */
  documentIcon: string
  gradeBadge: string
  /** The consulting tab's picture in place of rooms. */
  consultingRoomPicture: string
  loginBanner: string
  /** Over the certifications; while a store's is under review; and what a listening messenger does. */
  certificationBanner: string
  certificationReview: string
  messengerPoster: string
  /** Above a document that is opened with `showimg`. */
  documentBanner: string
  /** Over the menus for opening, managing and joining stores. */
  storesBanner: string
  /** Over every listening group's page, and beside a shared group. */
  listeningGroupPicture: string
  /** On iOS it stands in place of the coupon wallet's lists. */
  couponWalletPicture: string
  /** The coupon shop's greeting for an invited member, and its poster's background. */
  couponInvitation: string
  couponPoster: string
  /** The picture of a shared coupon link, for a member without an avatar. */
  couponShareImage: string
  /** The background of the test centre's poster, and what tests and readings share in place of a missing avatar. */
  testPoster: string
  testShareImage: string
  /** What the demo player plays when it is given no address. Empty: it says that there is none. */
  demoVideo: string
  /** Miravel: on the purchase page, behind the recommendation poster, and over a new member's first steps. */
  miravelBanner: string
  miravelPoster: string
  miravelFirstSteps: string
  earningsIcon: string
  /** For a card whose bank has no picture of its own. */
  bankCardIcon: string
  rechargeBanner: string
  /** The wallet's floating way to the recharge page. */
  rechargeBadge: string
  subsidyIcon: string
  /** Of the pages with a daily claim: the picture behind them, their music (empty: none), and the sound after a claim. */
  subsidyScene: { background: string; music: string; cue: string }
  depositScene: Settings['subsidyScene']
  superVipCard: string
  /** A show's cover until its anchor chooses one, and the same for a room of a chosen kind. */
  liveCover: string
  liveKindCover: string
  /** On the poster of a live that is sold: behind it, in its corner, beside and on the cover, under the code. */
  livePoster: Record<'background' | 'badge' | 'ornament' | 'play' | 'codeFrame', string>
  /** Shows an office document whose address follows as `src`. Empty: there is none. */
  officeViewer: string
  /** Shared by an anchor who has no avatar. */
  liveSharePicture: string
  /** The badges 1 and 2 beside a name in a live room. */
  levelBadges: string[]
  /** The hint above the courseware that an anchor chooses from. */
  coursewareHint: string
  /** For the open-app button inside WeChat: the app's id there, and the address of WeChat's page interface. */
  weChatAppId: string
  weChatScript: string
  /** WeChat's web authorisation page. Empty: nobody signs in with WeChat. */
  weChatAuthorisation: string
  /** Where the download page's buttons lead. Empty: there is no download. */
  androidDownload: string
  iosDownload: string
  /** The two rooms that the developers' menu plays. */
  testRooms: string[]
  /** The room that the test player page plays. */
  testPlayerRoom: string
  /** The browser edition's site. */
  site: {
    logo: string
    /** The public registry in which the footer's filing number stands. */
    filings: string
    /** Beside its headings. */
    ornament: string
    courseBanner: string
    teachersBanner: string
    /** Over the introduction of the group. */
    introduction: string
    /** Over the sign-in; behind its two forms: signing in, and registering. */
    signIn: string
    signInGrounds: [string, string]
    /** On the pages that say how to study, and that something is done. */
    study: string
    done: string
    /** The order number with which the customer service's code is asked for. */
    noticeOrder: string
  }
  /** Over the form in which a voucher's code is typed; how a mall's owner binds codes. */
  voucherCodeBanner: string
  codeBindingSteps: string
  /** The Bluetooth services in which a brainwave headset may send: a browser opens no others. */
  headsetServices: (string | number)[]
  /** These mobile numbers see the developers' entries on the Mine tab and the live home. */
  developerMobiles: string[]
}

const given = globalThis as unknown as { settings?: Settings; localServer?: true }
const origin = globalThis.location?.origin ?? ''

/** Nothing of the app can run without the settings, so this is plain markup. */
function tellMissing(): never {
  const retry = Object.assign(document.createElement('button'), { textContent: '重试', onclick: () => location.reload() })
  retry.style.cssText =
    'display: block; margin: 24px auto; padding: 12px 32px; border-radius: 24px; border: 0; background: #eee; font-size: 16px'
  document.body.style.cssText = 'padding: 30vh 32px 0; font: 16px/1.6 sans-serif; text-align: center'
  document.body.replaceChildren(
    '没有读到应用的设置，请检查网络后重试。仍然打不开时，请告诉网站管理员：settings.js 缺失或有误。',
    retry,
  )
  throw Error('settings.js is missing or broken')
}

const { baseurl, shareUrl, ...others } = given.settings ?? tellMissing()
export const settings: Settings = { ...others, baseurl: baseurl || origin, shareUrl: shareUrl || origin }

/**
 * Only the local server announces itself, and it counts only while every road leads there:
 * no settings file can bring the test sheets to real servers.
 */
export const onLocalServer = () =>
  given.localServer === true &&
  Object.entries(settings).every(([name, value]) => !name.startsWith('apihost') || /^\/\w/.test(String(value)))
