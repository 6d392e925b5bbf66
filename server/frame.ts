import { AsyncLocalStorage } from 'node:async_hooks'
import { Hono } from 'hono'
import { CALL_ID, type Endpoint, type Numeric, type Outcome } from '@/core/endpoints'
import { addressOf, type RoadName } from '@/platform/http'
import { type Member, memberByToken } from './world/account/members'
import { state } from './world/state'

/** What arrives of a form: every value is text, and empty where the app sent none. */
export type Sent<Fields> = [Fields] extends [void] ? Record<string, string> : { [K in keyof Fields]-?: string }

export class Refusal {
  text: string
  code?: Numeric
  constructor(text: string, code?: Numeric) {
    this.text = text
    this.code = code
  }
}

/** Becomes `code` and `msg`, or on the REST road `error_code` and `error_msg`. */
export const refuse = (text: string, code?: Numeric) => new Refusal(text, code)

export type Result<Payload> = (Partial<Payload> & Outcome) | Refusal | void
type Handler<Fields, Payload, Caller> = (fields: Sent<Fields>, member: Caller) => Result<Payload> | Promise<Result<Payload>>
type AnyHandler = (fields: Record<string, string>, member: Member | undefined) => unknown
type Address = Pick<Endpoint<void, void>, 'road' | 'path' | 'uncoded' | 'errorCoded' | 'once'>

const handlers = new Map<string, { to: Address; membersOnly: boolean; run: AnyHandler }>()
const keyOf = ({ road, path }: Address) => addressOf(road, path).toLowerCase()

function register(to: Address, membersOnly: boolean, run: unknown) {
  if (handlers.has(keyOf(to))) throw Error(`${to.path} is answered twice`)
  handlers.set(keyOf(to), { to, membersOnly, run: run as AnyHandler })
}

/** Answers anyone; `member` is whoever the token names, if anybody. What the handler gives is a success, unless it refuses. */
export const answer = <Fields, Payload>(
  to: Endpoint<Fields, Payload>,
  run: Handler<NoInfer<Fields>, NoInfer<Payload>, Member | undefined>,
) => register(to, false, run)

/** Answers only with a valid token; anyone else hears "not logged in". */
export const forMembers = <Fields, Payload>(
  to: Endpoint<Fields, Payload>,
  run: Handler<NoInfer<Fields>, NoInfer<Payload>, Member>,
) => register(to, true, run)

/** For what the app sends with `http.send`, by GET or POST. A `Response` goes out as it is. */
export const answerDirect = (road: RoadName, path: string, run: AnyHandler) => register({ road, path }, false, run)

export const isAnswered = (endpoint: Address) => handlers.has(keyOf(endpoint))
export const answeredPaths = () => [...handlers.keys()]

export const notLoggedIn = (road: RoadName) => refuse('未登录', road === 'rest' ? 113602 : -1)

/** One page of `rows`, as most lists are answered. */
export function paged<Row>(rows: readonly Row[], { page, limit, num }: { page?: string; limit?: string; num?: string }) {
  const size = Number(limit || num) || 10
  const start = (Math.max(1, Number(page) || 1) - 1) * size
  return { count: rows.length, data: rows.slice(start, start + size) }
}

function word({ road, uncoded, errorCoded }: Address, result: unknown) {
  if (result instanceof Response) return result
  if (result instanceof Refusal) {
    const { code, text } = result
    if (errorCoded) return Response.json({ ErrorCode: code || 1, ErrorInfo: text })
    return Response.json(road === 'rest' ? { error_code: code ?? 1, error_msg: text } : { code: code ?? 0, msg: text })
  }
  if (errorCoded) return Response.json({ ErrorCode: 0, ErrorInfo: '操作成功', ...(result as object) })
  return Response.json({ ...(road === 'rest' ? { status: 1 } : !uncoded && { code: 1, msg: '操作成功' }), ...(result as object) })
}

const REMEMBERED_MS = 600_000
const firstAnswers = state(() => new Map<string, { at: number; answer: Promise<Response> }>())

/** A call that repeats the id of an earlier one gets the same answer as that, and changes nothing. */
async function answerOnce(call: string, run: () => Promise<Response>) {
  const known = firstAnswers()
  for (const [old, { at }] of known) {
    if (Date.now() - at < REMEMBERED_MS) break
    known.delete(old)
  }
  if (!known.has(call)) known.set(call, { at: Date.now(), answer: run() })
  return (await known.get(call)!.answer).clone()
}

/** One request that is being answered, and who hears of something meanwhile. */
export interface Step {
  path: string
  once: Address['once']
  member?: Member
  /** As the handler reads them. */
  fields: Record<string, string>
  told: Set<number>
  run(): unknown
}
const steps = new AsyncLocalStorage<Step>()
export const currentStep = () => steps.getStore()
/** The member whose request is being answered; undefined where time or the platform acts. */
export const actor = () => currentStep()?.member
/** Lets a test look at the world: `step` runs before each request, and the function that it returns runs after it. */
export const watching: { step?: (step: Step) => (result?: unknown) => void } = {}

/** Where this server was reached last: for an address that another device is to open. */
export const reachedAt = { origin: '' }

const chores: (() => void)[] = []
/** For what time alone brings about: it is caught up on before any question is answered, and before anybody comes or goes. */
export const beforeAnswering = (chore: () => void) => void chores.push(chore)
/** For what members have done since the last question: it counts before time ends anything, whichever file loads first. */
export const beforeTimeEnds = (chore: () => void) => void chores.unshift(chore)
/** Does what these two have registered. Endpoints call it by themselves; the pages of the local tools must do so. */
export const catchUp = () => chores.forEach(chore => chore())

/** For what is no form: uploads, pictures, the local tools. */
export const app = new Hono()

app.use(async (context, next) => {
  const handler = handlers.get(context.req.path.toLowerCase())
  if (!handler) return next()
  catchUp()
  const sent = { ...context.req.query(), ...Object.fromEntries(new URLSearchParams(await context.req.text())) }
  // Some values are looked up as keys of an object: "constructor" would find something in any of them.
  const unfit = Object.values(sent).find(value => value in Object.prototype)
  if (unfit) return word(handler.to, refuse(`不支持的内容：${unfit}`))
  const member = memberByToken(sent.access_token)
  const fields = new Proxy(sent, { get: (all, name: string) => all[name] ?? '' })
  reachedAt.origin = new URL(context.req.url).origin
  const { path, once } = handler.to
  const step: Step = {
    path,
    once,
    member,
    fields,
    told: new Set(),
    run: () => steps.run(step, () => handler.run(step.fields, member)),
  }
  const run = async () => {
    if (!member && handler.membersOnly) return word(handler.to, notLoggedIn(handler.to.road))
    const seen = watching.step?.(step)
    const result = step.run()
    seen?.(result)
    return word(handler.to, await result)
  }
  const callId = sent[CALL_ID]
  // By the token, not the member: the first call may have ended that login, as the deletion of an account does.
  return callId ? answerOnce(`${sent.access_token} ${keyOf(handler.to)} ${callId}`, run) : run()
})

// Without the query, which may carry a token.
app.onError((error, context) => {
  console.error(`${context.req.path} failed`, error)
  return context.text('Internal Server Error', 500)
})

/** One device's socket, whatever carries it: the network, or a page test. */
export interface Line {
  send(text: string): void
  close(): void
}
export interface LineListener {
  heard(text: string): void
  closed(): void
}
const sockets = new Map<string, (line: Line, query: URLSearchParams) => LineListener>()

export function answerSocket(path: `/socket/${string}`, accept: (line: Line, query: URLSearchParams) => LineListener) {
  sockets.set(path, accept)
}

export function connect(url: string, line: Line) {
  const { pathname, searchParams } = new URL(url, 'ws://local')
  const listener = sockets.get(pathname)?.(line, searchParams)
  if (!listener) return void line.close()
  return {
    heard(text: string) {
      catchUp()
      listener.heard(text)
    },
    closed() {
      catchUp()
      listener.closed()
    },
  }
}
