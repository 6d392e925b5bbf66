import { type LocalFile, PlatformError } from '@/platform/basics'
import { modal, toast, withLoading } from '@/platform/feedback'
import { chooseFile, chooseVideo } from '@/platform/media'
import { storeObject, uploadFile } from '@/platform/upload'

const DOCUMENTS = ['doc', 'wps', 'docx', 'xls', 'xlsx', 'pdf']
export const MEDIA = ['mp3', 'mp4', 'mov', '3gp', 'flv', 'mkv', 'webm', 'wmv', 'ogg', 'mpg', 'vob', 'avi', 'wav', 'amr', 'm4a']

export const tellUploaded = () => void toast('上传成功', { ms: 1000 })
export const tellFailure = (error: Error) => void modal({ text: error.message, cancel: false })
export const tellNothingChosen = () => void modal({ text: '文件取消选择或上传失败', cancel: false })
export const tellNoMedia = () => void toast('请上传正确的视频或音频文件')

/** The stored file's address; nothing where it failed, which is told. */
async function uploaded(text: string, upload: Promise<string>) {
  try {
    return await withLoading(text, upload)
  } catch (error) {
    if (!(error instanceof PlatformError)) throw error
    tellFailure(error)
  }
}

export async function uploadDocument() {
  const file = await chooseFile(DOCUMENTS)
  const address = file && (await uploaded('上传中', uploadFile(file)))
  if (!address) return
  tellUploaded()
  return { materials: address, materialsName: file.name }
}

export async function uploadVideo() {
  const file = await chooseVideo().catch(() => null)
  if (!file) return tellNothingChosen()
  const address = await uploaded('上传中', uploadFile(file, { kind: 'video' }))
  if (address) tellUploaded()
  return address
}

function objectKey(extension: string, now = new Date()) {
  const parts = [now.getFullYear(), now.getMonth() + 1, now.getDate(), now.getHours(), now.getMinutes(), now.getSeconds()]
  return `Audio/${parts.join('')}-${now.getTime()}.${extension}`
}

export async function uploadAudio(file: LocalFile) {
  const extension = /\.(\w+)$/.exec(file.name)?.[1] ?? ''
  if (!MEDIA.includes(extension.toLowerCase())) return tellNoMedia()
  const address = await uploaded('上传中...', storeObject(objectKey(extension), file))
  if (address) void toast('上传完成', { ms: 2000 })
  return address
}
