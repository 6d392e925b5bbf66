import { uploaded, tellUploaded } from '@/features/kit/media/uploadMedia'
import { chooseFile } from '@/platform/media'
import { uploadFile } from '@/platform/upload'

const DOCUMENTS = ['doc', 'wps', 'docx', 'xls', 'xlsx', 'pdf']

export async function uploadDocument() {
  const file = await chooseFile(DOCUMENTS)
  const address = file && (await uploaded('上传中', uploadFile(file)))
  if (!address) return
  tellUploaded()
  return { materials: address, materialsName: file.name }
}
