import { succeeded } from '@/core/answers'
import type { Loading } from '@/core/loading'
import { oneAtATime, singleTap } from '@/core/taps'
import { favouriteSwitch } from '@/features/kit/favourites/api'
import { followWords, switchFollow } from '@/features/kit/people/following'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import type { OnlineServiceDetail } from './api'

/** Following the counsellor of a service or a package, and collecting it. `type` is a `Collectable`. */
export function switchesOf(detail: Readonly<Pick<Loading<OnlineServiceDetail>, 'value'>>, type: number) {
  const follow = singleTap(async () => {
    const following = !same(detail.value!.is_attention, 1)
    if (await switchFollow(detail.value!.member_id, following, { busy: '加载中', done: followWords(following) }))
      detail.value!.is_attention = following ? 1 : 2
  })

  const collect = singleTap(
    oneAtATime(async () => {
      const collecting = !Number(detail.value!.is_collection)
      if (!succeeded(await favouriteSwitch({ type, id: detail.value!.id }, collecting))) return
      detail.value!.is_collection = Number(collecting)
      void toast(collecting ? '收藏成功' : '取消收藏成功')
    }),
  )

  return { follow, collect }
}
