import { PlatformError } from '@/platform/basics'
import { modal, withLoading } from '@/platform/feedback'
import { chooseImages, cropImage, type Source } from '@/platform/media'
import { uploadFile } from '@/platform/upload'

export const tellUploadFailure = (error: Error) => modal({ text: error.message, cancel: false })

/** Has one picture chosen and stored, and gives its address; nothing when the person leaves or has been told of a failure. */
export async function uploadPicture(crop?: { width: number; height: number }, from?: Source, noPick?: () => unknown) {
  const [chosen] = (await chooseImages({ count: 1, from })) ?? []
  if (!chosen) noPick?.()
  const file = chosen && crop ? await cropImage(chosen, crop.width, crop.height) : chosen
  if (!file) return undefined
  try {
    return await withLoading('上传中', uploadFile(file, { kind: 'image' }))
  } catch (error) {
    if (!(error instanceof PlatformError)) throw error
    void tellUploadFailure(error)
  }
}
