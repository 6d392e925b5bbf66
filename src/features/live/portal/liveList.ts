import { reactive } from 'vue'
import { keepCurrent } from '@/core/current'
import { type Paging, usePaging } from '@/core/paging'
import { type LiveEntry, liveList } from '@/features/kit/liveEntry/api'
import { same } from '@/platform/basics'
import { events, ROOM_ENDED } from '@/platform/events'

/** The rooms, live products and scheduled lives. Its cards follow what viewers hear in the rooms. */
export function useLiveList() {
  const search = reactive({ typed: '', keywords: '' })
  const list: Paging<LiveEntry> = usePaging(({ page, limit }) =>
    liveList({
      keywords: search.keywords,
      page,
      PageNum: page,
      limit,
      PageSize: limit,
      load: false,
      dataList: '',
      dataCount: list.count,
    }),
  )

  keepCurrent(list.again)
  events.on('room_update', ({ roomId, online_in }) => {
    for (const card of list.rows.filter(({ groupid }) => same(groupid, roomId)))
      if (same(online_in, ROOM_ENDED)) list.drop(card)
      else card.looknum = online_in
  })

  return {
    list,
    search,
    find(keywords: string) {
      search.typed = search.keywords = keywords
      return list.reset()
    },
    refresh() {
      search.typed = search.keywords = ''
      return list.refresh()
    },
  }
}
