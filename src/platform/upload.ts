import { type LocalFile, PlatformError } from './basics'
import { addressOf, noAnswer, parseBody, post } from './http'

export interface UploadOptions {
  /** A picture is not sent as a recording, nor a recording as a picture. */
  kind?: 'image' | 'video' | 'audio'
  url?: string
  onProgress?(percent: number): void
}

type Reply = {
  request_id?: string | number
  response_data?: { file?: unknown; upload_url?: unknown }
  /** The stored file's address, as the host for videos names it. */
  url?: unknown
  error_msg?: string
} | null

const PATIENCE = 60_000

function addressIn({ status, body }: { status: number; body: unknown }, field: 'file' | 'upload_url') {
  const reply = body as Reply
  const address = reply?.response_data?.[field] ?? (field === 'file' && reply?.url)
  if (status < 400 && address && typeof address === 'string') return address
  throw new PlatformError('upload', reply?.error_msg || '上传失败')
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

export interface StoredFile {
  address: string
  request_id: string
}

/** Sends the field "file" without a token. */
export async function storeFile(
  file: LocalFile,
  { kind, url = addressOf('rest', '/file/file/upload'), onProgress }: UploadOptions = {},
): Promise<StoredFile> {
  if (kind && /^(image|video|audio)\//.test(file.type) && (kind === 'image') !== file.type.startsWith('image/'))
    throw new PlatformError('format', '不支持该文件格式')
  const reply = await send(url, file, onProgress)
  return { address: addressIn(reply, 'file'), request_id: String((reply.body as Reply)?.request_id ?? '') }
}

/** Gives the address of the stored file. */
export const uploadFile = async (file: LocalFile, o?: UploadOptions) => (await storeFile(file, o)).address

/** For large media. The app holds no key of the storage: the server gives a member an address that is good for one file. */
export async function storeObject(key: string, file: LocalFile, o: UploadOptions = {}) {
  const url = o.url ?? addressIn(await post('rest', '/file/file/credentials', { key }), 'upload_url')
  return uploadFile(file, { ...o, url })
}
