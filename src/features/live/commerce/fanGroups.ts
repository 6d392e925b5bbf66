import { listOf, quietly, SILENT, succeeded } from '@/core/answers'
import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import { type FanGroup, fanGroups } from './api'

/** The anchor's chat groups, which viewers are offered to join. */
export class FanGroups extends RoomPart {
  list: FanGroup[] = []
  heading = ''

  constructor(
    group: RoomGroup,
    private asking: { is_group?: 1 },
  ) {
    super(group)
  }

  async load() {
    const answer = await quietly(fanGroups({ page: 1, limit: 100, member_id: this.group.ownerId, ...this.asking }))
    if (!answer || !succeeded(answer, { loggedOut: SILENT.loggedOut })) return
    this.list = listOf(answer.data)
    this.heading = answer.txt ?? ''
  }
}
