import { reactive, ref, shallowRef } from 'vue'
import { isOk } from '@/core/answers'
import { keepCurrent } from '@/core/current'
import type { Answer } from '@/core/endpoints'
import { usePaging } from '@/core/paging'
import { currentMember, signedIn } from '@/core/session'
import { shareLink } from '@/features/kit/sharing/links'
import { usePage } from '@/platform/pages'
import { settings } from '@/platform/settings'
import { groupCourses, type Zone, zoneCourses } from './api'

export const ZoneKind = { flash: 4, bargain: 6, groups: 7 } as const

/** The zone that the page's `istype` names: what stands over its courses, and the courses. */
export function useZone() {
  const page = usePage<'/pages/min/poster/DiscountZone/DiscountZone'>()
  const istype = Number(page.query.istype) || 1
  const ask = istype === ZoneKind.groups ? groupCourses : zoneCourses

  const head = shallowRef<Partial<Answer<Zone>>>({})
  const keyword = ref('')
  let keywords = ''

  const list = usePaging(
    async paging => {
      const answer = await ask({ ...paging, keywords, istype })
      if (isOk(answer) && paging.page === 1) head.value = answer
      else if (answer.title) head.value = { ...head.value, title: answer.title }
      return answer
    },
    { num: 20 },
  )
  keepCurrent(list.again)
  page.onPullDown(() => {
    keywords = keyword.value = ''
    return list.refresh()
  })

  function search() {
    keywords = keyword.value
    return list.reset()
  }

  function invitation() {
    if (!signedIn()) return
    const { id, nickname, head_img } = currentMember()!
    return {
      title: '点击链接，一起收获心灵的丰盈！',
      label: `【${nickname}】邀你共赴心理课程盛宴`,
      img_src: head_img || settings.couponShareImage,
      href: shareLink(page.route, { istype, from_member_id: id }),
    }
  }

  return reactive({ istype, head, keyword, list, search, invitation })
}
