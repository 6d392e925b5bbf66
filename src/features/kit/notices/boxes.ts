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

/** What the page has set, as far as the text boxes read it. */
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

/** A button raises `ModeChange` with its code; one without a code closes the box. The last is the main one. */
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
  1: { lines: ['立即帮我助力吧！'], buttons: [['帮好友砍一刀', 1]] },
  2: { lines: ['立即参与活动吧！'], buttons: [['立即参加活动', 2]] },
}

/** The boxes that only say something and report a button. */
export const textBoxes = {
  Modal_reject: ({ title }) => ({ icon: IconWarning, lines: [title], cut: true, buttons: [], closable: true }),
  user_Modal_new: ({ info }) => ({ icon: IconQuestion, lines: linesOf(info), buttons: [['取消'], ['确定', 1]] }),
  user_massage: ({ info }) => notice(linesOf(info), ['确定', 1]),
  user_massage_native: ({ info }) => ({ ...notice(linesOf(info), ['确定', 1]), icon: IconAlarm, shade: 'rgba(0, 0, 0, 0.01)' }),
  user_massage_currency: ({ info_currency }) => notice([info_currency], ['确定', 99]),
  user_massage_currency_customize: ({ info_currency, oKtest }) => notice([info_currency], [oKtest, 98]),
  user_massage_currency_jifen: ({ info_jifen, oKtest }) => ({ ...notice([info_jifen], [oKtest, 98]), icon: IconCoin }),
  user_massage_kk: ({ info_currency, variant }) => ({
    icon: IconBell,
    lines: [info_currency],
    buttons:
      variant === 9
        ? [
            ['查看订单', 8],
            ['继续接单', 9],
          ]
        : [['确定', 99]],
    stays: true,
  }),
  user_massage_tx: ({ info_currency }) => ({
    icon: IconPhone,
    lines: [info_currency],
    buttons: [
      ['稍后联系', 2],
      ['立即拨打', 1],
    ],
    stays: true,
  }),
  user_massage_tong: ({ info_currency, oNtest, oKtest }) => ({
    icon: IconQuestion,
    lines: [info_currency],
    buttons: [
      [oNtest, 22],
      [oKtest, 11],
    ],
  }),
  user_image: () => ({ ...notice(['您有代金券可以领取'], ['立即领取', 1]), icon: IconTicket }),
  user_kj_image: ({ variant, isMaskClick }) => ({
    icon: IconScissors,
    title: '砍一刀',
    ...(bargainSteps[variant] ?? { lines: [], buttons: [] }),
    closable: true,
    stays: !isMaskClick,
  }),
} satisfies Record<string, (wording: Wording) => TextBox>

/** The variant of `user_l_image` that follows a claimed gift of membership, and the code of its main button. */
export const ACTIVATED = 86
export const giftActivated: TextBox = {
  icon: IconDone,
  title: '激活成功',
  lines: ['会员权益已生效'],
  buttons: [
    ['会员中心', 2],
    ['优惠专区', ACTIVATED],
  ],
}

export type TextBoxName = keyof typeof textBoxes
export const textBoxNames = Object.keys(textBoxes) as TextBoxName[]

export type BoxName =
  | TextBoxName
  | 'Modal'
  | 'message'
  | 'Selectcourses'
  | 'SelectGroupBuying'
  | 'Selecgvfdg'
  | 'user_yzm'
  | 'user_massage_order'
  | 'user_l_image'
  | 'user_l_22'
  | 'user_l_33'
  | 'xianchang_hexiao'
  | 'user_orValue_container'
  | 'orValue_container'
