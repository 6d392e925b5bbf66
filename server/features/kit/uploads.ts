import type { Context } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import { VIDEO_UPLOAD } from '@/features/kit/media/api'
import { addressOf } from '@/platform/http'
import { answerDirect, app, notLoggedIn } from '@server/frame'
import { fileAt, hasRoomFor, keepFile } from '@server/world/files'
import { nextId, state } from '@server/world/state'

const MB = 2 ** 20
const LARGEST = 300 * MB
/** How much larger than its file the form that carries it may be. */
const FORM = 0.01 * MB
/** Everything else is a download: a stranger's page or drawing must never run at the app's address. */
const SHOWN = /^(image\/(?!svg)|audio\/|video\/|application\/pdf)/

/** The key that each one-time address is good for. */
const tickets = state(() => new Map<string, string>())

const refusal = (error_msg: string) => Response.json({ error_code: 1, error_msg })
const notTooLarge = bodyLimit({ maxSize: LARGEST + FORM, onError: () => refusal('文件不能超过300M') })

const atItsAddress = (file: string) => ({ status: 1, request_id: String(nextId()), response_data: { file } })

async function store(context: Context, key?: string, reply: (address: string) => object = atItsAddress) {
  const file = (await context.req.raw.formData().catch(() => undefined))?.get('file')
  if (!file || typeof file === 'string' || !file.size) return refusal('请选择文件')
  if (!hasRoomFor(file.size)) return refusal('存储空间不足')
  const address = keepFile(key ?? file.name, await file.arrayBuffer(), file.type)
  return Response.json(reply(address))
}

app.post(addressOf('rest', '/file/file/upload'), notTooLarge, context => store(context))

app.post(VIDEO_UPLOAD, notTooLarge, context => store(context, undefined, url => ({ url })))

answerDirect('rest', '/file/file/credentials', ({ key = '' }, member) => {
  if (!member) return notLoggedIn('rest')
  const ticket = crypto.randomUUID()
  tickets().set(ticket, key)
  return { response_data: { upload_url: `/local/storage/${ticket}` } }
})

app.post('/local/storage/:ticket', notTooLarge, context => {
  const ticket = context.req.param('ticket')
  const key = tickets().get(ticket)
  return tickets().delete(ticket) ? store(context, key) : refusal('上传凭证已失效')
})

app.get('/files/:name', context => {
  const file = fileAt(context.req.path)
  if (!file) return context.notFound()
  const headers = {
    'accept-ranges': 'bytes',
    'x-content-type-options': 'nosniff',
    ...(SHOWN.test(file.type)
      ? { 'content-type': file.type }
      : {
          'content-type': file.type.startsWith('image/svg+xml') ? 'image/svg+xml' : 'application/octet-stream',
          'content-disposition': 'attachment',
        }),
    ...(file.type !== 'application/pdf' && { 'content-security-policy': 'sandbox' }),
  }

  // Players seek by asking for a range.
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(context.req.header('range') ?? '') ?? []
  if (!from) return context.body(file.bytes, 200, headers)
  const size = file.bytes.byteLength
  const last = Math.min(size - 1, to ? Number(to) : size)
  if (Number(from) > last) return context.body(null, 416, { 'content-range': `bytes */${size}` })
  return context.body(file.bytes.slice(Number(from), last + 1), 206, {
    ...headers,
    'content-range': `bytes ${from}-${last}/${size}`,
  })
})
