import { quietly } from '@/core/answers'
import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import type { Fields } from '@/platform/im/types'
import { pageTurning } from './api'

/** A show's slides. The viewers' page follows the anchor's; where they turn it themselves, only they see that. */
export class Courseware extends RoomPart {
  pages: string[] = []
  index = 0

  constructor(
    group: RoomGroup,
    private side: 'anchor' | 'viewer',
  ) {
    super(group)
    if (side === 'anchor') return
    group.when('joined', ({ fields }) => this.follow(fields))
    group.hear('fields', ({ fields }) => this.follow(fields))
  }

  turn(index: number) {
    if (index === this.index) return
    this.index = index
    if (this.side === 'viewer') return
    this.group.write({ file_index: String(index) })
    void quietly(pageTurning({ roomnumber: this.group.id }))
  }

  private follow({ file_index }: Fields) {
    if (file_index !== undefined) this.index = Number(file_index) || 0
  }
}
