import { post, type RoadName } from '@/platform/http'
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

export interface Endpoint<Fields, Payload> {
  (...fields: [Fields] extends [void] ? [] : [Fields]): Promise<Answer<Payload>>
  road: RoadName
  path: string
}

export const UNREADABLE = '服务繁忙，请稍后再试'

/** Where each answer came from, and the token that its request carried. */
export const origins = new WeakMap<Outcome, { road: RoadName; token: string }>()

const on =
  (road: RoadName) =>
  <Fields extends object | void = void, Payload extends object = object>(path: string): Endpoint<Fields, Payload> => {
    async function ask(...[fields]: unknown[]) {
      const token = getTokenStorage()
      const body = await post(road, path, (fields ?? {}) as object)
      // An error page is a refusal: on the REST road, where silence means success, it would pass for one.
      const answer: Outcome =
        body && typeof body === 'object' ? body : { msg: UNREADABLE, error_code: 'unreadable', error_msg: UNREADABLE }
      origins.set(answer, { road, token })
      return answer as Answer<Payload>
    }
    return Object.assign(ask, { road, path })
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

export interface PageFields {
  page: number
  limit: number
}
