/** Videos and recordings from the phone. Each gives the stored file's address; nothing where there is none, which is told. */
import { type LocalFile, PlatformError } from '@/platform/basics'
import { modal, toast, withLoading } from '@/platform/feedback'
import { chooseVideo } from '@/platform/media'
import { storeObject, uploadFile } from '@/platform/upload'
import { tellUploadFailure } from './uploadPicture'

export const MEDIA = ['mp3', 'mp4', 'mov', '3gp', 'flv', 'mkv', 'webm', 'wmv', 'ogg', 'mpg', 'vob', 'avi', 'wav', 'amr', 'm4a']

export const tellUploaded = () => void toast('上传成功', { icon: 'success', ms: 1000 })
export const tellNothingChosen = () => void modal({ text: '文件取消选择或上传失败', cancel: false })
export const tellNoMedia = () => void toast('请上传正确的视频或音频文件')

export async function uploaded(
  text: string,
  upload: Promise<string>,
  tellFailure: (error: Error) => unknown = tellUploadFailure,
) {
  try {
    return await withLoading(text, upload)
  } catch (error) {
    if (!(error instanceof PlatformError)) throw error
    tellFailure(error)
  }
}

export async function uploadVideo({ noPick, ...o }: { maxSeconds?: number; noPick?: () => unknown } = {}) {
  let file: LocalFile | null
  try {
    file = await chooseVideo(o)
  } catch (error) {
    if (!(error instanceof PlatformError)) throw error
    return void tellUploadFailure(error)
  }
  if (!file) return void noPick?.()
  const address = await uploaded('上传中', uploadFile(file, { kind: 'video' }))
  if (address) tellUploaded()
  return address
}

function objectKey(extension: string, now = new Date()) {
  const parts = [now.getFullYear(), now.getMonth() + 1, now.getDate(), now.getHours(), now.getMinutes(), now.getSeconds()]
  return `Audio/${parts.join('')}-${now.getTime()}.${extension}`
}

export async function uploadAudio(file: LocalFile, tellFailure?: () => unknown) {
  const extension = /\.(\w+)$/.exec(file.name)?.[1] ?? ''
  if (!MEDIA.includes(extension.toLowerCase())) return tellNoMedia()
  const address = await uploaded('上传中...', storeObject(objectKey(extension), file), tellFailure)
  if (address) void toast('上传完成', { ms: 2000 })
  return address
}
