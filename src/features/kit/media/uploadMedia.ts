/** Uploads videos and recordings. Each function gives the stored file's address, or tells the person why there is none. */
import { type LocalFile, PlatformError } from '@/platform/basics'
import { modal, toast, withLoading } from '@/platform/feedback'
import { chooseVideo } from '@/platform/media'
import { storeObject, uploadFile } from '@/platform/upload'
import { tellUploadFailure } from './uploadPicture'

export const MEDIA = ['mp3', 'mp4', 'mov', '3gp', 'flv', 'mkv', 'webm', 'wmv', 'ogg', 'mpg', 'vob', 'avi', 'wav', 'amr', 'm4a']
export const VIDEOS = [
  ...['avi', 'rmvb', 'rm', 'asf', 'divx', 'mpg', 'mpeg', 'mpe', 'wmv', 'mp4'],
  ...['mkv', 'vob', 'flv', '3gp', 'mov', 'qt', 'navi', 'dat', 'wav', 'arm'],
]

export const tellUploaded = () => void toast('上传成功', { icon: 'success', ms: 1000 })
export const tellNothingChosen = () => void modal({ text: '文件取消选择或上传失败', cancel: false })
export const tellNoMedia = () => void toast('请上传正确的视频或音频文件')
export const tellNoVideo = () => void toast('请上传正确的视频文件')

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

export async function uploadVideo({ noPick, url, ...o }: { maxSeconds?: number; noPick?: () => unknown; url?: string } = {}) {
  let file: LocalFile | null
  try {
    file = await chooseVideo(o)
  } catch (error) {
    if (!(error instanceof PlatformError)) throw error
    return void tellUploadFailure(error)
  }
  if (!file) return void noPick?.()
  const address = await uploaded('上传中', uploadFile(file, { kind: 'video', url }))
  if (address) tellUploaded()
  return address
}

function objectKey(folder: string, extension: string, now = new Date()) {
  const parts = [now.getFullYear(), now.getMonth() + 1, now.getDate(), now.getHours(), now.getMinutes(), now.getSeconds()]
  return `${folder}/${parts.join('')}-${now.getTime()}.${extension}`
}

const extensionOf = ({ name }: LocalFile) => /\.(\w+)$/.exec(name)?.[1] ?? ''
const isOneOf = (extensions: string[], file: LocalFile) => extensions.includes(extensionOf(file).toLowerCase())

async function storeMedia(folder: string, file: LocalFile, tellFailure?: () => unknown) {
  const address = await uploaded('上传中...', storeObject(objectKey(folder, extensionOf(file)), file), tellFailure)
  if (address) void toast('上传完成', { ms: 2000 })
  return address
}

export const uploadAudio = async (file: LocalFile, tellFailure?: () => unknown) =>
  isOneOf(MEDIA, file) ? storeMedia('Audio', file, tellFailure) : tellNoMedia()

/** A video that a file picker has given. */
export const storeVideo = async (file: LocalFile) =>
  isOneOf(VIDEOS, file) ? storeMedia('video', file, () => toast('上传失败')) : tellNoVideo()
