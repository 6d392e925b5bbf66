/** Push notices reach a member while one of their tabs is open. */
import type { Numeric } from '@/core/endpoints'
import { same } from '@/platform/basics'
import type { PushNotice } from '@/platform/push'
import { currentStep, type Line, type LineListener } from '../frame'
import { memberByToken } from '../world/account/members'
import { state } from '../world/state'

const tokens = state(() => new Map<Line, string>())

/** The first thing said on the line is the token. */
export const acceptPushLine = (line: Line): LineListener => ({
  heard: token => tokens().set(line, token),
  closed: () => tokens().delete(line),
})

/** Gives the number of tabs reached. Under the app's own name a notice only shows; under another it opens its `url` at once. */
export function pushTo(memberId: Numeric, notice: Partial<PushNotice>) {
  currentStep()?.told.add(Number(memberId))
  const text = JSON.stringify({ title: 'Quarnivox', content: '', payload: '', url: '', ...notice })
  const lines = [...tokens()].filter(([, token]) => same(memberByToken(token)?.id, memberId))
  for (const [line] of lines) line.send(text)
  return lines.length
}

/** Makes a member's open pages read their records again, without showing a notice. */
export const refreshScreensOf = (memberId: Numeric) => void pushTo(memberId, { silent: true })
