import { type LocalFile, PlatformError } from './basics'
import { addressOf, noAnswer, parseBody, post } from './http'

export interface UploadOptions {
  /** A picture is not sent as a recording, nor a recording as a picture. */
  kind?: 'image' | 'video' | 'audio'
  url?: string
  onProgress?(percent: number): void
}

type Reply = { response_data?: { file?: unknown; upload_url?: unknown }; error_msg?: string } | null

const PATIENCE = 60_000

function addressIn({ status, body }: { status: number; body: unknown }, field: 'file' | 'upload_url') {
  const address = (body as Reply)?.response_data?.[field]
  if (status < 400 && address && typeof address === 'string') return address
  throw new PlatformError('upload', (body as Reply)?.error_msg || '上传失败')
}

/** `fetch` tells nothing of an upload's progress. A large file may take long: only a minute of standstill ends it. */
function send(url: string, file: LocalFile, onProgress: UploadOptions['onProgress']) {
  let timer: ReturnType<typeof setTimeout>
  return new Promise<{ status: number; body: unknown }>((answered, failed) => {
    const request = new XMLHttpRequest()
    const waitOn = () => {
      clearTimeout(timer)
      timer = setTimeout(() => request.abort(), PATIENCE)
    }
    request.upload.onprogress = ({ loaded, total }) => {
      waitOn()
      if (total) onProgress?.(Math.floor((loaded / total) * 100))
    }
    request.onload = () => answered({ status: request.status, body: parseBody(request.responseText) })
    request.onerror = request.onabort = () => failed(noAnswer())
    const form = new FormData()
    form.append('file', file.blob, file.name)
    request.open('POST', url)
    request.send(form)
    waitOn()
  }).finally(() => clearTimeout(timer))
}

/** Sends the field "file" without a token, and gives the address of the stored file. */
export async function uploadFile(
  file: LocalFile,
  { kind, url = addressOf('rest', '/file/file/upload'), onProgress }: UploadOptions = {},
) {
  if (kind && /^(image|video|audio)\//.test(file.type) && (kind === 'image') !== file.type.startsWith('image/'))
    throw new PlatformError('format', '不支持该文件格式')
  return addressIn(await send(url, file, onProgress), 'file')
}

/** For large media. The app holds no key of the storage: the server gives a member an address that is good for one file. */
export async function storeObject(key: string, file: LocalFile, o: UploadOptions = {}) {
  const url = o.url ?? addressIn(await post('rest', '/file/file/credentials', { key }), 'upload_url')
  return uploadFile(file, { ...o, url })
}
