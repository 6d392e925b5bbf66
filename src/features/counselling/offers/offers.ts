import { listOf } from '@/core/answers'
import { stepOn } from '@/core/current'
import type { Answer, Numeric } from '@/core/endpoints'
import { singleTap } from '@/core/taps'
import { editArticle } from '@/features/content/writing/editing'
import { ArticleStatus } from '@/features/content/forwarding/api'
import { same } from '@/platform/basics'
import { toast } from '@/platform/feedback'
import { pages } from '@/platform/pages'
import { changeShelf, OfferKind, type ReleaseRecord, ReviewState, ShelfState, ShelfStep } from './api'

const FORM = '/pages/new_counsel/release/index'
/** What `/pages/min/order/saleDetail` calls the orders of an offer. */
const BuyersOf = { package: 1, online: 2, inPerson: 3 }

/** Whether an offer is of a kind that can be put on the shelf and taken off it. */
const isSold = ({ is_type }: ReleaseRecord) =>
  [OfferKind.service, OfferKind.course, OfferKind.package].some(kind => same(kind, is_type))

export const steps = {
  lessons: '编辑课时',
  buyers: '购买名单',
  delete: '删除',
  reprice: '改价',
  edit: '编辑',
  putOn: '上架',
  takeOff: '下架',
}
export type Step = keyof typeof steps

/** The buttons of a row. Among offers of all kinds a service can't be repriced, and a course only be edited on the shelf. */
export function stepsFor(row: ReleaseRecord, mixed = false) {
  const is = (kind: number) => same(row.is_type, kind)
  const onShelf = same(row.is_self, ShelfState.on)
  const holds: Record<Step, boolean> = {
    lessons: is(OfferKind.course) && !(mixed && same(row.status, ReviewState.rejected)),
    buyers: is(OfferKind.service) || is(OfferKind.package),
    delete: !onShelf && !is(OfferKind.note),
    reprice: !mixed && is(OfferKind.service) && onShelf,
    edit: !(mixed && is(OfferKind.course)) || onShelf,
    putOn: isSold(row) && !onShelf,
    takeOff: isSold(row) && onShelf,
  }
  return (Object.keys(steps) as Step[]).filter(step => holds[step])
}

/** How the lists of offers are paged. The server may still list and count deleted offers, which are left out here. */
export const offerPages = {
  num: 10,
  byPages: true,
  rows: ({ response_data }: Answer<{ response_data: { lists: ReleaseRecord[]; count: Numeric } }>) =>
    listOf(response_data?.lists).filter(row => !same(row.is_self, ShelfState.deleted)),
} as const

const editors: Record<string, (row: ReleaseRecord) => unknown> = {
  [OfferKind.service]: ({ id }) => pages.open(FORM, { types: 1, id, open_id: 1 }),
  [OfferKind.course]: ({ id }) => pages.open('/pages/course/releaseCourse/index', { id }),
  [OfferKind.package]: infos => pages.open(FORM, { types: 2, open_id: 2 }, { note: { infos } }),
  [OfferKind.note]: ({ id }) => editArticle({ id, new: 1, status: ArticleStatus.published }),
  [OfferKind.reading]: infos => pages.open(FORM, { types: 5, open_id: 2 }, { note: { infos } }),
}

interface Setting {
  again(): Promise<unknown>
  drop(row: ReleaseRecord): void
  /** Asks first, and then calls `remove`. */
  askToDelete(row: ReleaseRecord): unknown
  reprice?(row: ReleaseRecord): unknown
  /** The list holds all kinds just now. */
  isMixed?(): boolean
  /** Stands before the server's words for a refusal. */
  failed?: string
}

/** What the buttons of the rows do. */
export function useOfferSteps({ again, drop, askToDelete, reprice, isMixed, failed = '' }: Setting) {
  const shelve = (row: ReleaseRecord, types: number) =>
    stepOn(
      again,
      changeShelf({
        ...(isMixed?.() ? { mode: 0, status: row.is_type } : { mode: row.is_type }),
        types,
        object_id: row.id,
      }),
      { refused: reason => toast(failed + reason) },
    )

  const actions: Record<Step, (row: ReleaseRecord) => unknown> = {
    lessons: ({ id, type }) =>
      pages.open('/pages/course/releaseCourse/catalog', { project_id: id, project_type: type, open_id: 3 }),
    buyers: row =>
      pages.open('/pages/min/order/saleDetail', {
        id: row.id,
        type: same(row.is_type, OfferKind.package) ? BuyersOf.package : same(row.type, 2) ? BuyersOf.inPerson : BuyersOf.online,
      }),
    delete: askToDelete,
    reprice: row => reprice?.(row),
    edit: row => editors[String(row.is_type)]?.(row),
    async putOn(row) {
      if (await shelve(row, ShelfStep.putOn)) row.is_self = ShelfState.on
    },
    async takeOff(row) {
      if (await shelve(row, ShelfStep.takeOff)) row.is_self = ShelfState.off
    },
  }

  return {
    take: singleTap((step: Step, row: ReleaseRecord) => actions[step](row)),
    async remove(row: ReleaseRecord) {
      const removed = await shelve(row, ShelfStep.delete)
      if (removed) drop(row)
      return removed
    },
  }
}
