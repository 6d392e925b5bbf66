import { computed, reactive, ref } from 'vue'
import { isOk, quietly, succeeded } from '@/core/answers'
import type { Numeric } from '@/core/endpoints'
import { currentMember } from '@/core/session'
import { oneAtATime, singleTap } from '@/core/taps'
import { same } from '@/platform/basics'
import { events } from '@/platform/events'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { block, isBlocked, unblock } from './api'

/** The switch that blocks a member, as it is whenever its page shows. `offer` is its text; there is none where nobody can be blocked. */
export function useBlocking(to_member_id?: Numeric) {
  const applies = Number(to_member_id) > 0 && !same(to_member_id, currentMember()?.id)
  const blocked = ref(applies ? false : undefined)
  const offer = computed(() => (blocked.value === undefined ? '' : blocked.value ? '解除屏蔽拉黑' : '屏蔽拉黑用户'))

  usePage().onShow(async () => {
    const answer = applies && (await quietly(isBlocked({ to_member_id: to_member_id! })))
    if (answer) blocked.value = [0, 1].some(code => same(answer.code, code)) ? isOk(answer) : undefined
  })

  async function flip() {
    const answer = await (blocked.value ? unblock : block)({ to_member_id: to_member_id! })
    if (!succeeded(answer)) return
    blocked.value = !blocked.value
    events.emit('block_switched')
    void toast(answer.msg)
  }
  return reactive({ blocked, offer, flip: singleTap(oneAtATime(flip)) })
}
