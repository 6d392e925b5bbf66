import { isOk, listOf, quietly } from '@/core/answers'
import type { RoomGroup } from '@/features/live/group/group'
import { RoomPart } from '@/features/live/group/part'
import { encode } from '@/features/live/group/protocol'
import { same } from '@/platform/basics'
import type { Fields } from '@/platform/im/types'
import { FileStatus, sendToRoom, type SlideFile, slideFiles, turnPage } from './api'

export interface CoursewareRules {
  /** The live has several files with slides, of which some are in use. */
  several?: boolean
}

const within = (index: number, { length }: readonly unknown[]) => Math.max(0, Math.min(index, length - 1))

/**
 * A show's slides. The viewers' page follows the anchor's; where they turn it themselves, only they see that. Where a live
 * has several files, the server knows them and the anchor's place, and each `load` brings both.
 */
export class Courseware extends RoomPart {
  files: SlideFile[] = []
  /** The place that the chosen file had among those in use, which may have changed since. */
  private place = 0
  private slide = 0
  /** Counts the turns: an answer that was asked for before the last one brings an old place. */
  private turns = 0

  constructor(
    group: RoomGroup,
    private side: 'anchor' | 'viewer',
    private rules: CoursewareRules = {},
  ) {
    super(group)
    if (side === 'anchor') return
    group.hear('Previewppt', ({ courseware, slide, files }) => {
      this.goTo(courseware, slide)
      const known = this.inUse.map(({ id }) => id).join()
      if (files === undefined ? !this.inUse[courseware]?.imagelist?.[slide] : files !== known) void this.load()
    })
    if (rules.several) return
    group.when('joined', ({ fields }) => this.follow(fields))
    group.hear('fields', ({ fields }) => this.follow(fields))
  }

  get inUse() {
    return this.files.filter(({ status }) => same(status, FileStatus.inUse))
  }

  /** Which of the files in use is shown. */
  get current() {
    return within(this.place, this.inUse)
  }

  /** Pictures, one for each slide. */
  get pages(): string[] {
    return listOf(this.inUse[this.current]?.imagelist)
  }

  set pages(imagelist) {
    this.files = [{ id: 0, status: FileStatus.inUse, imagelist }]
  }

  get index() {
    return within(this.slide, this.pages)
  }

  /** Reads the files of a live that has several. Gives the answer, so that the caller can tell a refusal. */
  async load() {
    if (!this.rules.several) return
    const { turns } = this
    const { appointmentId } = this.group.broadcast
    const status = this.side === 'anchor' ? 0 : FileStatus.inUse
    const answer = await quietly(slideFiles({ status, appointment_id: appointmentId, roomnumber: this.group.id }))
    this.group.heed(answer)
    if (!answer || !isOk(answer) || this.group.isOver) return answer
    this.files = listOf(answer.data)
    const { more_lex: place, currentSlide: slide } = answer
    if (place !== undefined && slide !== undefined && turns === this.turns) Object.assign(this, { place, slide })
    return answer
  }

  turn(index: number, file = this.current) {
    const { current, index: before } = this
    if (index === before && file === current) return
    this.goTo(file, index)
    if (this.side === 'anchor') void this.show(file === current && index < before ? 'prevppt' : 'nextppt')
  }

  /** Tells the viewers what the anchor sees. */
  show(e: 'prevppt' | 'nextppt' = 'nextppt') {
    const { id: roomnumber } = this.group
    if (this.rules.several) return quietly(sendToRoom({ roomnumber, data: encode.slide(e, this.current, this.index) }))
    this.group.write({ file_index: String(this.index) })
    return quietly(turnPage({ roomnumber }))
  }

  private goTo(place: number, slide: number) {
    this.turns++
    Object.assign(this, { place, slide })
  }

  private follow({ file_index }: Fields) {
    if (file_index !== undefined) this.slide = Number(file_index) || 0
  }
}
