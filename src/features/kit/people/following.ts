import { type Judging, succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { oneSwitch } from '@/core/taps'
import { events } from '@/platform/events'
import { toast, withLoading } from '@/platform/feedback'
import { FollowKind, followSwitch } from './api'

export interface Switching extends Judging {
  /** By default a member. */
  kind?: FollowKind
  /** The request names no kind, which means a member too. */
  untyped?: boolean
  /** The toast on success. */
  done?: string
  /** The words of an indicator that blocks the page meanwhile. */
  busy?: string
}

/**
 * Follows, or unfollows where `on` is false; true when the server has switched. The endpoint is a toggle: the second half of a
 * double tap would undo the first.
 */
export const switchFollow = oneSwitch(
  async (id: Numeric, on: boolean, { kind = FollowKind.member, untyped, done, busy, ...judging }: Switching = {}) => {
    const asking = followSwitch({ type: untyped ? undefined : kind, id }, on)
    if (!succeeded(await (busy === undefined ? asking : withLoading(busy, asking)), judging)) return false
    if (kind === FollowKind.member) events.emit('follow_switched', id)
    void toast(done)
    return true
  },
  (id, _, { kind = FollowKind.member }: Switching = {}) => `${kind}:${id}`,
)

/** The usual words after a switch. */
export const followWords = (following: boolean) => (following ? '关注成功' : '取消关注成功')

export const NO_SIGNATURE = '该用户暂无个性签名'
