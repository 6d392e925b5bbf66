import { uploadPicture } from '@/features/kit/media/uploadPicture'
import { withLoading } from '@/platform/feedback'
import { changeProfile } from './changes'

export const chooseGroupPicture = () => uploadPicture({ width: 230, height: 230 })

/** Gives the new picture's address once the group has it. */
export async function replaceGroupPicture(groupID: string) {
  const address = await chooseGroupPicture()
  return address && (await withLoading('上传中', changeProfile(groupID, 'FaceUrl', address))) ? address : undefined
}
