import type { Component } from 'vue'
import { listOf } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import IconAlarm from '~icons/mingcute/alarm-2-fill'
import IconDone from '~icons/mingcute/check-fill'
import IconCoin from '~icons/mingcute/coin-2-fill'
import IconBell from '~icons/mingcute/notification-fill'
import IconPhone from '~icons/mingcute/phone-call-fill'
import IconQuestion from '~icons/mingcute/question-fill'
import IconScissors from '~icons/mingcute/scissors-fill'
import IconTicket from '~icons/mingcute/ticket-fill'
import IconWarning from '~icons/mingcute/warning-fill'

export interface MoneyNotice {
  title?: string
  /** Fen. */
  amount?: Numeric
}

export interface GroupBuy {
  id: Numeric
  head_img?: { head_img?: string; member_id?: Numeric }[]
  /** Members still missing. */
  over?: Numeric
  /** Unix seconds. */
  expiration?: Numeric
}

/** The props of `IntegralBox` from which the text boxes take their words. */
export interface Wording {
  variant: number
  title: string
  info?: string | readonly (string | MoneyNotice)[]
  info_currency?: string
  info_jifen?: string
  oNtest: string
  oKtest: string
  isMaskClick: boolean
}

/** The forms of those boxes that have several. A page chooses one with the prop `botppg`. */
export const Variant = {
  /** `user_massage_order`: asks to raise the price of a need that nobody takes, or to wait on; or asks for the city. */
  raisePrice: 6,
  stillWaiting: 8,
  city: 11,
  /** `user_massage_kk` with two buttons: one opens the orders, the other goes on taking them. */
  mayGoOn: 9,
  /** `user_l_image`: a picture that leads somewhere, or "激活成功" after a claimed membership. */
  advert: 85,
  activated: 86,
  /** `user_l_22`: a picture that leads somewhere, with a line under it or without; or one that a tap closes. */
  captioned: 87,
  linked: 88,
  closing: 89,
  /** `user_l_33`: what has been earned since the last visit. */
  earned: 89,
  /** `Selecgvfdg`: the price of a recording, or its password. */
  price: 96,
  password: 97,
} as const

/** What a page hears in `ModeChange`: the code of the button that was pressed. A picture reports the box's `Variant`. */
export const Pressed = {
  /** The main button of most boxes: "确定", "立即拨打", "立即领取" … */
  main: 1,
  /** The other one, where it does something too: "稍后联系", "会员中心" … */
  other: 2,
  matchAsBefore: 4,
  matchSooner: 5,
  endMatching: 6,
  keepWaiting: 7,
  toOrders: 8,
  goOn: 9,
  /** The two buttons of `user_massage_tong`. */
  yes: 11,
  no: 22,
  /** "优惠专区", after a claimed membership. */
  toOffers: 86,
  /** The only button of a box whose page words it. */
  own: 98,
  /** The only button of a plain message. */
  ok: 99,
  /** `user_yzm`: another question is wanted; or the value is the answer. */
  newQuestion: 686,
  answer: 999,
} as const

/** A button without a code closes the box. The last is the main one. */
export type Button = [text: string, code?: number]

export interface TextBox {
  icon: Component
  title?: string
  lines: (string | undefined)[]
  /** Cut after five lines. */
  cut?: boolean
  buttons: Button[]
  closable?: boolean
  stays?: boolean
  shade?: string
}

const linesOf = (info: Wording['info']) =>
  typeof info === 'string' ? [info] : listOf(info).filter(line => typeof line === 'string')
const notice = (lines: TextBox['lines'], button: Button): TextBox => ({
  icon: IconBell,
  lines,
  buttons: [button],
  closable: true,
})

const bargainSteps: Record<number, Pick<TextBox, 'lines' | 'buttons'>> = {
  1: { lines: ['立即帮我助力吧！'], buttons: [['帮好友砍一刀', Pressed.main]] },
  2: { lines: ['立即参与活动吧！'], buttons: [['立即参加活动', Pressed.other]] },
}

/** The boxes that only say something and report a button. */
export const textBoxes = {
  /** Why something was rejected. */
  Modal_reject: ({ title }) => ({ icon: IconWarning, lines: [title], cut: true, buttons: [], closable: true }),
  /** A question; only a yes is heard. */
  user_Modal_new: ({ info }) => ({ icon: IconQuestion, lines: linesOf(info), buttons: [['取消'], ['确定', Pressed.main]] }),
  /** A notice of several lines. */
  user_massage: ({ info }) => notice(linesOf(info), ['确定', Pressed.main]),
  /** A reminder during a call, which stays visible behind it. */
  user_massage_native: ({ info }) => ({
    ...notice(linesOf(info), ['确定', Pressed.main]),
    icon: IconAlarm,
    shade: 'rgba(0, 0, 0, 0.01)',
  }),
  /** A notice. */
  user_massage_currency: ({ info_currency }) => notice([info_currency], ['确定', Pressed.ok]),
  /** A notice whose button the page words. */
  user_massage_currency_customize: ({ info_currency, oKtest }) => notice([info_currency], [oKtest, Pressed.own]),
  /** A notice about points, with words of its own, so that it can be open beside another. */
  user_massage_currency_jifen: ({ info_jifen, oKtest }) => ({ ...notice([info_jifen], [oKtest, Pressed.own]), icon: IconCoin }),
  /** How an order went. Only its buttons close it. */
  user_massage_kk: ({ info_currency, variant }) => ({
    icon: IconBell,
    lines: [info_currency],
    buttons:
      variant === Variant.mayGoOn
        ? [
            ['查看订单', Pressed.toOrders],
            ['继续接单', Pressed.goOn],
          ]
        : [['确定', Pressed.ok]],
    stays: true,
  }),
  /** The other party can be called now. */
  user_massage_tx: ({ info_currency }) => ({
    icon: IconPhone,
    lines: [info_currency],
    buttons: [
      ['稍后联系', Pressed.other],
      ['立即拨打', Pressed.main],
    ],
    stays: true,
  }),
  /** A question whose two answers the page words. */
  user_massage_tong: ({ info_currency, oNtest, oKtest }) => ({
    icon: IconQuestion,
    lines: [info_currency],
    buttons: [
      [oNtest, Pressed.no],
      [oKtest, Pressed.yes],
    ],
  }),
  /** Vouchers wait to be claimed. */
  user_image: () => ({ ...notice(['您有代金券可以领取'], ['立即领取', Pressed.main]), icon: IconTicket }),
  /** A friend asks for help with a bargain, or the activity invites. */
  user_kj_image: ({ variant, isMaskClick }) => ({
    icon: IconScissors,
    title: '砍一刀',
    ...(bargainSteps[variant] ?? { lines: [], buttons: [] }),
    closable: true,
    stays: !isMaskClick,
  }),
} satisfies Record<string, (wording: Wording) => TextBox>

/** What `user_l_image` says after a claimed gift of membership. */
export const giftActivated: TextBox = {
  icon: IconDone,
  title: '激活成功',
  lines: ['会员权益已生效'],
  buttons: [
    ['会员中心', Pressed.other],
    ['优惠专区', Pressed.toOffers],
  ],
}

export type TextBoxName = keyof typeof textBoxes
export const textBoxNames = Object.keys(textBoxes) as TextBoxName[]

export type BoxName =
  | TextBoxName
  /** The questionnaire is still to be filled in. */
  | 'Modal'
  /** A bar that says for two seconds how something went. */
  | 'message'
  /** A course to choose. */
  | 'Selectcourses'
  /** All running group purchases of a course, to join one. */
  | 'SelectGroupBuying'
  /** A recording's price or password. */
  | 'Selecgvfdg'
  /** The sum to solve before an SMS is sent. */
  | 'user_yzm'
  /** A need that waits for a counsellor, or the member's city. */
  | 'user_massage_order'
  /** A picture that leads somewhere, or the news of a claimed membership. */
  | 'user_l_image'
  /** A picture that leads somewhere or only greets. */
  | 'user_l_22'
  /** What has been earned since the last visit. */
  | 'user_l_33'
  /** Sessions on site to write off: applied for, decided or refused. */
  | 'xianchang_hexiao'
  /** A gift box with points, to be opened. */
  | 'user_orValue_container'
  /** Points just gained; it closes by itself. */
  | 'orValue_container'
