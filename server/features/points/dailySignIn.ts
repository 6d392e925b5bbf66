import { signDay, signedToday, SignKind, signRecord, winners } from '@/features/points/dailySignIn/api'
import { answer, app, forMembers, refuse } from '@server/frame'
import { members } from '@server/world/account/members'
import { dayBefore, sheetOf } from '@server/world/points/signIns'
import { earn } from '@server/world/points/tasks'

/** A run that reaches yesterday still counts: today isn't over. */
function runOf(days: Set<string>) {
  let before = 0
  while (days.has(dayBefore(before + 1))) before++
  return before + Number(days.has(dayBefore(0)))
}

forMembers(signedToday, (_, member) => ({ response_data: Number(sheetOf(member).days.has(dayBefore(0))) }))

forMembers(signRecord, ({ month }, member) => {
  const { days, makeUps } = sheetOf(member)
  const list = [...days].filter(day => day.startsWith(`${month.replace(/-(\d)$/, '-0$1')}-`)).sort()
  return {
    response_data: { list, count: list.length, zong_count: days.size, sign_count: runOf(days), signature_card_count: makeUps },
  }
})

forMembers(signDay, ({ type, time }, member) => {
  const sheet = sheetOf(member)
  const makingUp = Number(type) === SignKind.makeUp
  const earlierThisMonth = Array.from({ length: new Date().getDate() - 1 }, (_, index) => dayBefore(index + 1))
  if (sheet.days.has(time)) return refuse('这一天已经签到过了')
  if (!makingUp && time !== dayBefore(0)) return refuse('只能签到今天')
  if (makingUp && !earlierThisMonth.includes(time)) return refuse('只能补签本月的日期')
  if (makingUp && !sheet.makeUps) return refuse('补签次数已用完')
  sheet.days.add(time)
  if (makingUp) sheet.makeUps--
  return { integral: makingUp ? 0 : earn(member, 'sign in') }
})

const WINNERS_PICTURE = '/sample/winners.svg'
const PRIZES = [
  '一等奖 · 一对一咨询一次',
  '二等奖 · 成长课程一门',
  '二等奖 · 成长课程一门',
  ...Array<string>(5).fill('三等奖 · 100 Davoder'),
]

answer(winners, () => ({ img: WINNERS_PICTURE }))

app.get(WINNERS_PICTURE, context => {
  const lucky = members().slice(-PRIZES.length)
  const lines = PRIZES.map(
    (prize, index) =>
      `<g transform="translate(0 ${400 + index * 92})"><text x="96" fill="#333">${lucky[index]!.mobile.slice(0, 3)}****${lucky[index]!.mobile.slice(-4)}</text><text x="654" text-anchor="end" fill="#E8690B">${prize}</text></g>`,
  )
  return context.body(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 750 1220" font-family="sans-serif" font-size="28">
      <linearGradient id="glow" x2="0" y2="1"><stop stop-color="#FF9A45"/><stop offset="1" stop-color="#FFF3E8"/></linearGradient>
      <path d="M0 0h750v1220H0z" fill="url(#glow)"/>
      <g fill="#fff" text-anchor="middle"><text x="375" y="160" font-size="64" font-weight="bold">获奖名单公布</text><text x="375" y="226">谢谢每一位分享故事的你</text></g>
      <rect x="48" y="310" width="654" height="810" rx="32" fill="#fff"/>${lines.join('')}
    </svg>`,
    200,
    { 'content-type': 'image/svg+xml' },
  )
})
