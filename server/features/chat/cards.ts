/** What the cards of a chat ask for, and a chat that holds one of each kind. */
import { formatTime } from '@/core/time'
import { stampPhoto } from '@/features/chat/input/api'
import { deleteGroupMessage, givenCoupon } from '@/features/chat/messages/api'
import { type ChatCustomMessage, parseCustom, ShareKind, writeCard } from '@/features/kit/sending/cards'
import { CHAT } from '@/features/kit/sending/targets'
import type { Content } from '@/platform/im/types'
import { settings } from '@/platform/settings'
import { app, forMembers, Refusal, refuse } from '@server/frame'
import { invalid, refusing } from '@server/messaging/accounts'
import { checkMaySpeak, custom, remove, seenMessage, withdraw } from '@server/messaging/chats'
import { alsoSeed, type Said } from '@server/messaging/seed'
import { messageFor } from '@server/messaging/views'
import { examples } from '@server/routeList'
import { audio, AUDIO_SECONDS, cover, video } from '@server/samples/addresses'
import { box, svg, words } from '@server/samples/drawing'
import { memberById } from '@server/world/account/members'
import { checkIns } from '@server/world/chat/checkIns'
import { thresholdText } from '@server/world/money/coupons'
import { claimableGift } from '@server/world/money/givenCoupons'
import { daysAgo, state } from '@server/world/state'

examples({
  [CHAT]: { query: { conversationID: 'C2C105' } },
  '/TUIKit/TUI-Chat/video-play': { query: { videoUrl: video(0) } },
})

forMembers(givenCoupon, ({ id, from_id }, member) => {
  const gift = claimableGift(member, id, from_id)
  if (gift instanceof Refusal) return gift
  return { text: `${memberById(from_id)?.nickname}送你一张「${gift.definition.title}」，${thresholdText(gift.definition)}` }
})

const SIDE = 960
/** The stamped photos, each under a file name that nobody can guess. */
const stamped = state(() => new Map<string, string>())

app.get('/files/stamped/:name', context => {
  const drawing = stamped().get(context.req.param('name'))
  return drawing
    ? context.body(drawing, 200, { 'content-type': 'image/svg+xml', 'content-security-policy': 'sandbox' })
    : context.notFound()
})

forMembers(stampPhoto, async ({ group_id, image }, member) => {
  const barred = refusing(() => checkMaySpeak(String(member.id), { conversationType: 'GROUP', to: group_id }))
  if (barred) return refuse('你暂时不能在该群打卡')
  const upload = /^\/files\/[\w.-]+$/.test(image) ? await app.request(image) : undefined
  const type = upload?.headers.get('content-type') ?? ''
  if (!upload?.ok || !/^image\/[\w+.-]+$/.test(type)) return refuse('请重新拍摄照片')

  const time = daysAgo(0)
  const photo = `data:${type};base64,${Buffer.from(await upload.arrayBuffer()).toString('base64')}`
  const lettering = { fill: '#fff', width: SIDE - 80 }
  const drawing = [
    box(0, 0, SIDE, SIDE, '#2b2b30'),
    `<image href="${photo}" width="${SIDE}" height="${SIDE}"/>`,
    box(0, SIDE - 180, SIDE, 180, '#000', 0, 0.45),
    words(40, SIDE - 100, formatTime(time, 'YYYY-MM-DD HH:MM'), { ...lettering, size: 60, bold: true }),
    words(40, SIDE - 36, member.nickname, { ...lettering, size: 44 }),
  ]
  const name = `${crypto.randomUUID()}.svg`
  stamped().set(name, svg(SIDE, SIDE, drawing.join('')))
  checkIns().unshift({ groupID: group_id, memberId: member.id, image: `/files/stamped/${name}`, time })
  return { url_image: `/files/stamped/${name}` }
})

forMembers(deleteGroupMessage, ({ group_id, id }, member) =>
  refusing(() => {
    const me = String(member.id)
    const stored = seenMessage(me, id)
    const message = messageFor(stored, me)
    const card = message.type === 'TIMCustomElem' ? parseCustom(message) : undefined
    if (card?.type !== 'watermark' || message.from !== me || message.to !== group_id) return invalid('只能删除自己的水印照片')
    // Its sender has no trace of it left; the others see that something was withdrawn, at once and later.
    remove(me, id)
    withdraw(stored)
    const at = checkIns().findIndex(one => one.memberId === member.id && one.image === card.imageUrl)
    if (at >= 0) checkIns().splice(at, 1)
  }),
)

const card = (payload: ChatCustomMessage): Content => ({ type: 'TIMCustomElem', payload })
const call = (actionType: number, call_end?: number) => custom({ businessID: 1, actionType, data: JSON.stringify({ call_end }) })
const GIFT = {
  title: '惊喜好券~',
  pageUrl: '/pages/min/poster/courseGifts/courseGifts?istype=3',
  imageUrl: '/static/promotion/voucher.svg',
}

function cardsOfEveryKind(): [from: 'client' | 'counsellor', what: string | Content][] {
  const report = '/pages/Personalreport/index?id=1&member_id=105&from_member_id=1&cepin=11'
  const steps = ['先说说最近最困扰你的一件事', '一起找出它出现的规律', '约定一个这周就能做的小练习']
  return [
    ['client', '叶老师好，朋友推荐我来找您。'],
    [
      'counsellor',
      card(
        writeCard('consultion', '', {
          title: '第一次咨询会聊些什么',
          item: steps.map(key => ({ key })),
          description: '不用准备，来就好。',
        }),
      ),
    ],
    [
      'client',
      card(writeCard('order', '语音咨询 · 60分钟', { title: '自我探索与陪伴', imageUrl: cover(3, 'service'), price: '¥240.00' })),
    ],
    ['counsellor', call(5)],
    ['client', call(1, 3725)],
    ['counsellor', { type: 'TIMSoundElem', payload: { remoteAudioUrl: audio(1), second: AUDIO_SECONDS } }],
    ['counsellor', { type: 'TIMVideoFileElem', payload: { videoUrl: video(0), snapshotUrl: cover(6) } }],
    ['client', { type: 'TIMImageElem', payload: { imageInfoArray: [2, 2, 2].map(n => ({ imageUrl: cover(n) })) } }],
    ['client', '跟着做了一遍，舒服多了😊'],
    ['client', card(writeCard('evaluation', '对本次咨询的评价', { score: 5, comment: '很温和，被好好听见的感觉。' }))],
    [
      'counsellor',
      card(
        writeCard('share', '已完成测评', {
          type: ShareKind.personalResult,
          title: '焦虑水平自测',
          pageUrl: report,
          imageUrl: cover(1, 'test'),
        }),
      ),
    ],
    [
      'counsellor',
      card(
        writeCard('share', '睡不着的夜里，可以先做这三件小事。', {
          type: ShareKind.largePicture,
          title: '写给总是失眠的你',
          pageUrl: '/pages/home/index',
          imageUrl: cover(7, 'article'),
        }),
      ),
    ],
    [
      'counsellor',
      card(writeCard('coupon', '您的好友叶安然赠送了您一张通用券，点击去领取。', { ...GIFT, couponId: 31, from_id: 105 })),
    ],
  ]
}

alsoSeed(() => {
  const welcome = { type: ShareKind.invitation, title: '欢迎来到Quarnivox', pageUrl: '/pages/min/my/myWallet', imageUrl: '' }
  return {
    talk: [
      [
        settings.serviceAccount,
        '1',
        400,
        card(writeCard('systemxjz', '你的钱包已经开通，余额和每一笔明细都可以在这里查看。', welcome)),
      ],
      ...cardsOfEveryKind().map(([from, what], index): Said => {
        const hours = 120 - index * 0.04
        return from === 'client' ? ['1', '105', hours, what] : ['105', '1', hours, what]
      }),
    ],
  }
})
