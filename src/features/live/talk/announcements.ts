import { isOk, listOf, quietly } from '@/core/answers'
import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import { type Announcement, roomAnnouncements } from './api'

/** The texts that run through the bar above the picture. */
export class Announcements extends RoomPart {
  list: Announcement[] = []

  constructor(group: RoomGroup) {
    super(group)
    group.hear('barrage', () => this.load())
  }

  async load() {
    const { appointmentId, flowNumber } = this.group.broadcast
    const answer = await quietly(roomAnnouncements({ appointment_id: appointmentId, roomnumber: this.group.id, flowNumber }))
    if (answer && isOk(answer)) this.list = listOf(answer.list)
  }
}
