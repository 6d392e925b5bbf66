/** Pictures, videos and check-in photos, from the choice to a message that is ready to be sent. */
import { succeeded } from '@/core/answers'
import { uploadPicture } from '@/features/kit/media/uploadPicture'
import { writeCard } from '@/features/kit/sending/cards'
import { noteUnsent } from '@/features/kit/sending/outbox'
import type { LocalFile } from '@/platform/basics'
import { withLoading } from '@/platform/feedback'
import { type FileKind, type FileOptions, im, type ImMessage, Mark, type Target } from '@/platform/im'
import { chooseImages, chooseVideo, type Source } from '@/platform/media'
import { stampPhoto } from './api'

const LONGEST_VIDEO = 60

export interface Attachment {
  kind: 'image' | 'video'
  from: Source[number]
}

export const choose = async ({ kind, from }: Attachment) =>
  kind === 'video'
    ? chooseVideo({ from: [from], maxSeconds: LONGEST_VIDEO })
    : (await chooseImages({ count: 1, from: [from] }))?.[0]

export function fileMessage(to: Target, kind: FileKind, file: LocalFile, o: FileOptions) {
  const message: ImMessage = im.file(to, kind, file, { ...o, onProgress: percent => noteUnsent(message.ID, { percent }) })
  return message
}

/** Nothing when the person leaves the camera, or has been told of a failure. */
export async function checkInMessage(group: Target) {
  const image = await uploadPicture(undefined, ['camera'])
  const answer = image && (await withLoading('上传中', stampPhoto({ group_id: group.id, image })))
  if (!answer || !succeeded(answer)) return undefined
  const card = writeCard('watermark', '水印照片', { imageUrl: answer.url_image ?? image, watermark_id: 1 })
  return im.custom(group, card, { mark: Mark.keep })
}
