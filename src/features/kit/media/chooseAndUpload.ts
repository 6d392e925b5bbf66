import { PlatformError } from '@/platform/basics'
import { withLoading } from '@/platform/feedback'
import { chooseFile } from '@/platform/media'
import { uploadFile } from '@/platform/upload'

const MB = 2 ** 20

/** `null` when nothing was chosen. Rejects with words for the person, and sends nothing that is larger than `sizeLimit` MB. */
export async function chooseAndUpload(o: {
  /** Extensions. */
  acceptTypes: string[]
  sizeLimit: number
}) {
  const file = await chooseFile(o.acceptTypes)
  if (!file) return null
  if (file.size > o.sizeLimit * MB) throw new PlatformError('size', `文件限制${o.sizeLimit}MB以内`)
  return { name: file.name, address: await withLoading('上传中...', uploadFile(file)) }
}
