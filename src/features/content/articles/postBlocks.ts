import { listOf } from '@/core/answers'

/** A block as the post editor writes it, and as a comment travels. It holds pictures, or a video, or a recording. */
export interface PostBlock {
  type_title: string
  /** Always empty. */
  lexobj: object
  informationText: string
  imagelist: string[]
  video_list: string[]
  audio_list: string
  isplay: boolean
  /** No more pictures, and nothing else, can be added. */
  isflag: boolean
}

export const MOST_PICTURES = 4

export const newPostBlock = (given: Partial<PostBlock> = {}): PostBlock => ({
  type_title: given.type_title ?? '',
  lexobj: {},
  informationText: given.informationText ?? '',
  imagelist: listOf(given.imagelist),
  video_list: listOf(given.video_list),
  audio_list: given.audio_list || '',
  isplay: false,
  isflag: false,
})

export const isFull = ({ imagelist, video_list, audio_list }: PostBlock) =>
  imagelist.length >= MOST_PICTURES || video_list.length > 0 || !!audio_list
