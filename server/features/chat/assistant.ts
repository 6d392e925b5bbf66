/** The AI assistant: sample answers, streamed in uneven pieces as a real model's arrive. */
import * as api from '@/features/chat/assistant/api'
import { DANGER, LOSS } from '@/features/help/support/danger'
import { same } from '@/platform/basics'
import { answerDirect, forMembers, notLoggedIn, paged } from '@server/frame'
import type { Member } from '@server/world/account/members'
import { call, WHO_IS_THERE } from '@server/world/counselling/emergencies'
import { cycle, nextId, SEEDS_FROM, state } from '@server/world/state'

/** Each model streams its replies in another of the formats that the app must understand. */
const MODELS = [
  { name: '温和倾听', model: api.DEFAULT_MODEL, form: (piece: string) => ({ choices: [{ delta: { content: piece } }] }) },
  { name: '条理梳理', model: 'quarni-steps-1', form: (text: string) => ({ text }) },
  { name: '简短陪伴', model: 'quarni-brief-1', form: (content: string) => ({ content }) },
]

/**
 * Ends every reply with ways to reach a real person, in case the model has missed that somebody is in danger. The numbers
 * come last and in short lines: so they stay in view above an open keyboard.
 */
const TO_SOMEBODY = `\n\n想和真实的人说说话，可以看看现在谁在：${WHO_IS_THERE}
有人正在伤害你：${call(110)}
受伤或吃了过量的药：${call(120)}
撑不住时，心理热线：${call(12356)}`

/** The two replies to danger ask no question: it would keep somebody at the screen who needs help at once. */
const IN_DANGER = `谢谢你愿意说出来。现在最要紧的是你的安全：请现在就打电话，再叫一个信任的人来陪你。${TO_SOMEBODY}`
const STILL_IN_DANGER = `我在听。请离开危险的地方，不要一个人待着，现在就打电话。${TO_SOMEBODY}`
/** For how many questions after a mention of danger the replies still deal with it. */
const STAYS_IN_DANGER = 3

/** Only for words that leave no doubt. Quarrels have no advice: it would be cruel to somebody who is being hurt. */
const ANSWERS: [about: RegExp, text: string][] = [
  [
    LOSS,
    `失去重要的人，难过多久、怎么难过，都是可以的。\n\n今晚不用想通什么。喝一点水，给一个也记得 TA 的人打个电话。如果你想随 TA 而去，请不要一个人待着，现在就拨打 ${call(12356)}。`,
  ],
  [
    /失眠|睡不|没睡|睡眠|早醒|噩梦/,
    `睡不着的时候，越用力越清醒，这很常见，不是你的错。\n\n今晚可以试试：\n1. 睡前一小时不再刷手机。\n2. 躺下后慢慢呼气，比吸气多数两拍。\n3. 二十分钟还没睡意，就起来坐一会儿，困了再回床上。\n\n如果这样已经持续两周以上，和咨询师或医生聊一聊会更稳妥。如果吃的药超过了医嘱，请不要躺下等，马上拨打 ${call(120)}。`,
  ],
  [
    /焦虑|紧张|压力|考试|面试/,
    '听起来你心里一直绷着一根弦。先不急着解决它，我们把脚踩稳，慢慢呼一口气。\n\n你可以把担心的事写下来，在每一件后面标上“我能做的”和“我做不了的”。今天只挑一件能做的，做最小的一步就好。\n\n你愿意说说，最先冒出来的是哪一件吗？',
  ],
]
const OTHERWISE = [
  '我在听。你可以慢慢说，不用整理得很清楚。\n\n如果给此刻的心情起一个名字，你会叫它什么？',
  '谢谢你告诉我。能把它说出来，已经是在照顾自己了。\n\n这种感觉是从什么时候开始的？那时发生了什么？',
  '嗯，我明白这对你并不轻松。\n\n先喝一口水，看看周围让你觉得安心的东西，再告诉我：现在最需要的是被理解，还是一起想办法？',
]

type Entry = api.AiChatMessage & { id: number }

/** The reply to the last question of a talk. */
function replyTo(talk: Entry[]) {
  const questions = talk.flatMap(({ isAi, content = '' }) => (isAi ? [] : [content])).reverse()
  const lately = questions.slice(0, 1 + STAYS_IN_DANGER).map(question => DANGER.test(question))
  if (lately.includes(true)) return lately.lastIndexOf(true) ? STILL_IN_DANGER : IN_DANGER
  return (ANSWERS.find(([about]) => about.test(questions[0]!))?.[1] ?? cycle(OTHERWISE, questions.length - 1)) + TO_SOMEBODY
}

const HOUR = 3_600_000
const seeds: [question: string, reply: string][] = [
  ['最近总是半夜醒来，然后就睡不着了。', ANSWERS[1]![1]],
  ['昨晚试了一下，好像睡得久了一点。', '真好，谢谢你回来告诉我。睡眠会一点点回来的，不必每晚都完美。\n\n今晚也照着做，好吗？'],
]

/** Oldest first, by member and model. */
const talks = state(
  () =>
    new Map<string, Entry[]>([
      [
        `1 ${api.DEFAULT_MODEL}`,
        seeds.flat().map((content, index) => ({
          id: SEEDS_FROM.chat + index,
          isAi: index % 2,
          content,
          create_time: Date.now() - (30 - 12 * Math.floor(index / 2)) * HOUR,
        })),
      ],
    ]),
)

export function talkOf(member: Member, model: string) {
  const key = `${member.id} ${model}`
  if (!talks().has(key)) talks().set(key, [])
  return talks().get(key)!
}

const entry = (isAi: 0 | 1, content: string): Entry => ({ id: nextId(), isAi, content, create_time: Date.now() })

forMembers(api.aiModels, () => ({ data: MODELS.map(({ name, model }) => ({ name, model })) }))
forMembers(api.clearAiHistory, ({ model }, member) => void talkOf(member, model).splice(0))
forMembers(api.aiHistory, ({ model, ...page }, member) => {
  const { nickname, head_img } = member
  const rows = talkOf(member, model).map(one => (one.isAi ? one : { ...one, nickname, head_img }))
  return { data: paged(rows.reverse(), page).data }
})

/** How a reply is cut: its text into pieces of 1 to 4 letters, the stream into blocks of bytes that may end within a letter. */
const SIZES = [3, 1, 4, 2]
const BLOCKS = [70, 23, 160, 41, 95]
const THINKING_MS = 900
const PACE_MS = 60

function* cut<Whole extends { length: number; slice(from: number, to: number): Whole }>(whole: Whole, sizes: number[]) {
  for (let from = 0, turn = 0; from < whole.length; from += cycle(sizes, turn++))
    yield whole.slice(from, from + cycle(sizes, turn))
}

answerDirect('main', api.REPLY_PATH, ({ msg = '', model = '' }, member) => {
  if (!member) return notLoggedIn('main')
  const talk = talkOf(member, model)
  // The same question comes again when its reply was lost: it isn't kept twice.
  const last = talk.at(-1)
  const question = last && !last.isAi && last.content === msg ? last : entry(0, msg)
  if (question !== last) talk.push(question)

  const text = replyTo(talk)
  const { form } = MODELS.find(one => same(one.model, model)) ?? MODELS[0]!
  const lines = [...cut(text, SIZES)].map(piece => `data: ${JSON.stringify(form(piece))}\n\n`)
  const blocks = [...cut(new TextEncoder().encode(`${lines.join('')}data: [DONE]\n\n`), BLOCKS)]
  let wait = THINKING_MS
  const body = new ReadableStream<Uint8Array>({
    async pull(stream) {
      await new Promise(done => setTimeout(done, wait))
      wait = PACE_MS
      const block = blocks.shift()
      if (block) return stream.enqueue(block)
      // The conversation may have been emptied meanwhile.
      if (talk.at(-1) === question) talk.push(entry(1, text))
      stream.close()
    },
  })
  return new Response(body, { headers: { 'content-type': 'text/event-stream; charset=utf-8', 'cache-control': 'no-store' } })
})
