import { pages } from '@/platform/pages'
import type { Route } from '@/platform/pageTable'
import { type AnyAttachment, cardApi, postscriptApi } from './api'

export const POSTSCRIPT = 1
export const CARD = 2
export type AttachmentType = typeof POSTSCRIPT | typeof CARD

interface Kind {
  name: string
  api: typeof postscriptApi | typeof cardApi
  listPage: Route
  editorPage: Route
  /** The line under a row's title. */
  summary(row: AnyAttachment, between: string): string
}

export const KINDS: Record<AttachmentType, Kind> = {
  [POSTSCRIPT]: {
    name: '个人介绍',
    api: postscriptApi,
    listPage: '/pages/home/miravelForward/attachment/attachmentList',
    editorPage: '/pages/home/miravelForward/attachment/addAttachment',
    summary: ({ content }) => content ?? '',
  },
  [CARD]: {
    name: '名片',
    api: cardApi,
    listPage: '/pages/home/miravelForward/businessCard/businessCardList',
    editorPage: '/pages/home/miravelForward/businessCard/addBusinessCard',
    summary: ({ name, mobile }, between) => [name, mobile].join(between),
  },
}

export const NONE_YET = '暂无数据，快去添加吧~'

export const manageAttachments = (type: AttachmentType) => pages.open(KINDS[type].listPage, { istype: 2 })
