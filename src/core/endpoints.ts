import { randomId } from '@/platform/basics'
import { noAnswer, post, type RoadName } from '@/platform/http'
import { getTokenStorage } from '@/platform/storage'

/** Ids, codes and amounts arrive as number or as text: compare them with `same`, count with `Number`. */
export type Numeric = number | string

export interface Outcome {
  code?: Numeric
  msg?: string
  error_code?: Numeric
  error_msg?: string
}

/** A server can refuse, or answer with something else entirely: so no payload is certain. */
export type Answer<Payload = object> = Outcome & Partial<Payload>

interface Habits {
  /** Its successes come without a `code`. */
  uncoded?: boolean
  /** It says `ErrorCode` 0 and `ErrorInfo` where others say `code` 1 and `msg`. Callers read only the latter. */
  errorCoded?: boolean
  /**
   * It moves money, points, coupons or tickets, and the app can't look up whether it has. Each call carries an id, by
   * which the server knows a repeat: a browser sends a request again by itself when its connection is reset.
   * `untilHeard`: after a lost answer a person sends the same again, and that is still the same call. It is for what
   * publishes, gives away, spends or switches, and for what a server would refuse the second time.
   */
  once?: boolean | 'untilHeard'
}

/** The form field by which the server knows a request that arrives again. */
export const CALL_ID = 'call_id'

export interface Endpoint<Fields, Payload> extends Habits {
  /** `wanted`: the wanted state, for a call that toggles. After a lost answer, only a call that wants the same counts as a repeat. */
  (...fields: [Fields] extends [void] ? [] : [fields: Fields, wanted?: boolean]): Promise<Answer<Payload>>
  road: RoadName
  path: string
}

export const UNREADABLE = '服务繁忙，请稍后再试'

/** Where each answer came from, what its request sent, and the token that it carried. */
export const origins = new WeakMap<Outcome, Habits & { road: RoadName; token: string; sent?: unknown }>()

/**
 * An error status is a refusal, whatever its body holds: otherwise it would pass for a success where those carry no code. An
 * error without any code comes from a proxy, and the server itself hasn't been reached.
 */
function outcomeOf({ status, body }: { status: number; body: unknown }): Outcome {
  const said: (Outcome & { ErrorCode?: Numeric }) | undefined = body && typeof body === 'object' ? body : undefined
  if (said && status < 400) return said
  if (status >= 400 && (said?.code ?? said?.error_code ?? said?.ErrorCode) == null) throw noAnswer()
  const reason = said?.error_msg || (Number(said?.code) <= 0 && said?.msg) || UNREADABLE
  const code = Number(said?.code) < 0 ? said?.code : undefined
  return { code, msg: reason, error_code: Number(said?.error_code) || 'unreadable', error_msg: reason }
}

/** Removes what a server sends as `null`, so that it reads like what the server leaves out. */
function dropNulls(value: unknown) {
  if (!value || typeof value !== 'object') return
  for (const [key, inner] of Object.entries(value)) {
    if (inner !== null) dropNulls(inner)
    else if (!Array.isArray(value)) delete (value as Record<string, unknown>)[key]
  }
}

function inUsualWords(said: Outcome & { ErrorCode?: Numeric; ErrorInfo?: string }): Outcome {
  const { ErrorCode, ErrorInfo, msg } = said
  if (ErrorCode == null) return said
  return { ...said, code: String(ErrorCode) === '0' ? 1 : Math.min(0, Number(ErrorCode) || 0), msg: ErrorInfo || msg }
}

/** The ids of calls that got no answer, by request. Other requests in between, say with a mistyped PIN, leave them here. */
const unheard = new Map<string, { id: string; wanted: unknown }>()

const on =
  (road: RoadName) =>
  <Fields extends object | void = void, Payload extends object = object>(
    path: string,
    habits: Habits = {},
  ): Endpoint<Fields, Payload> => {
    function callId(question: string, wanted: unknown) {
      const earlier = unheard.get(question)
      const id = earlier && earlier.wanted === wanted ? earlier.id : randomId()
      if (habits.once === 'untilHeard') unheard.set(question, { id, wanted })
      return id
    }

    async function ask(...[fields, wanted]: unknown[]) {
      const token = getTokenStorage()
      const question = habits.once ? `${road} ${path} ${JSON.stringify(fields ?? {})}` : ''
      const sent = { ...(fields as object), ...(habits.once && { [CALL_ID]: callId(question, wanted) }) }
      const reply = await post(road, path, sent)
      dropNulls(reply.body)
      const said = outcomeOf(reply)
      if (said.error_code !== 'unreadable') unheard.delete(question)
      const answer = habits.errorCoded ? inUsualWords(said) : said
      origins.set(answer, { road, token, sent, ...habits })
      return answer as Answer<Payload>
    }
    return Object.assign(ask, { road, path, ...habits })
  }

/** The main API (`$new_http`). */
export const main = on('main')
/** The REST API (`$http`). */
export const rest = on('rest')
/** The live API (`GetLiveQuarni`); its paths under /api and /Api reach the main controllers. */
export const live = on('live')
/** The IM mirror API (`GetUniApp`). */
export const mirror = on('mirror')
/** The sister service, which gets no common fields. */
export const sister = on('sister')

/** An operation of the main API as natively drawn pages reach it: over the live road. */
export const viaLive = <Fields extends object | void, Payload extends object>({ path, once }: Endpoint<Fields, Payload>) =>
  live<Fields, Payload>(`/api${path}`, { once })

/** Most endpoints read the size of a page as `limit`, the others as `num`. */
export type PageFields<Size extends 'limit' | 'num' = 'limit'> = { page: number } & Record<Size, number>
