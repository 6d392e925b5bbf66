import type { HonoRequest } from 'hono'
import { app } from '@server/frame'
import { liveVideo } from '@server/samples/addresses'
import { COVER_KINDS, coverPicture } from '@server/samples/covers'
import { certificatePicture, iconTile } from '@server/samples/emblems'
import { giftEffect, giftPicture } from '@server/samples/gifts'
import { goodsPicture } from '@server/samples/goods'
import { chimes, film, handout, uprightFilm } from '@server/samples/media'
import { portrait } from '@server/samples/portrait'
import { bannerPicture, ohCardPicture, posterPicture, signboardPicture, slidePicture, viewPicture } from '@server/samples/scenes'
import { tarotPicture } from '@server/samples/tarot'
import { memberById } from '@server/world/account/members'

const CACHED = { 'cache-control': 'max-age=600' }

const picture = (drawing: string) => new Response(drawing, { headers: { ...CACHED, 'content-type': 'image/svg+xml' } })

/** A player can only seek where the server answers ranges. */
function file(bytes: Buffer, type: string, request: HonoRequest) {
  const headers = { ...CACHED, 'content-type': type, 'accept-ranges': 'bytes' }
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(request.header('range') ?? '') ?? []
  if (!from && !to) return new Response(new Uint8Array(bytes), { headers })
  const first = from ? Number(from) : Math.max(0, bytes.length - Number(to))
  const last = Math.min(from && to ? Number(to) : Infinity, bytes.length - 1)
  if (first > last) return new Response(null, { status: 416, headers: { 'content-range': `bytes */${bytes.length}` } })
  return new Response(new Uint8Array(bytes.subarray(first, last + 1)), {
    status: 206,
    headers: { ...headers, 'content-range': `bytes ${first}-${last}/${bytes.length}` },
  })
}

function numbered(kind: string, ending: string, make: (n: number, request: HonoRequest) => Response) {
  app.get(`/sample/${kind}/:file`, ({ req, notFound }) => {
    const [, digits] = new RegExp(`^(\\d{1,9})\\.${ending}$`).exec(req.param('file')) ?? []
    return digits ? make(Number(digits), req) : notFound()
  })
}

const wordsOf = (request: HonoRequest) => [request.query('title') ?? '', request.query('text') ?? ''] as const

numbered('face', 'svg', n => picture(portrait(n, (memberById(n)?.sex || (n % 2) + 1) === 1)))
numbered('cover', 'svg', n => picture(viewPicture(n)))
for (const kind of COVER_KINDS)
  numbered(`cover/${kind}`, 'svg', (n, request) => picture(coverPicture(kind, n, wordsOf(request)[0])))
numbered('banner', 'svg', (n, request) => picture(bannerPicture(n, ...wordsOf(request))))
numbered('signboard', 'svg', (n, request) => picture(signboardPicture(n, wordsOf(request)[0])))
numbered('slide', 'svg', (n, request) => picture(slidePicture(n, ...wordsOf(request))))
numbered('poster', 'svg', (n, request) => picture(posterPicture(n, ...wordsOf(request))))
numbered('flyer', 'svg', (n, request) => picture(posterPicture(n, ...wordsOf(request), 930)))
numbered('tarot', 'svg', n => picture(tarotPicture(n)))
numbered('oh', 'svg', n => picture(ohCardPicture(n)))
numbered('certificate', 'svg', (n, request) => picture(certificatePicture(n, { title: request.query('title') })))
numbered('audio', '(?:wav|mp3)', (n, request) => file(chimes(n), 'audio/wav', request))
numbered('video', 'webm', (_, request) => file(film(), 'video/webm', request))
numbered('live', 'webm', (_, request) => file(uprightFilm(), 'video/webm', request))
numbered('player', 'html', n => {
  const video = `<video src="${liveVideo(n)}" autoplay loop controls playsinline></video>`
  const style = 'body{margin:0;background:#111}video{width:100%;height:100vh}'
  const type = { 'content-type': 'text/html; charset=utf-8' }
  return new Response(`<!doctype html><title>直播</title><style>${style}</style>${video}`, { headers: { ...CACHED, ...type } })
})
numbered('document', 'pdf', (n, request) => file(handout(n), 'application/pdf', request))

for (const [kind, draw] of Object.entries({ gift: giftPicture, goods: goodsPicture }))
  app.get(`/sample/${kind}/:file`, ({ req, notFound }) => {
    const drawing = draw(req.param('file').replace(/\.svg$/, ''))
    return drawing ? picture(drawing) : notFound()
  })

app.get('/sample/effect/:file', ({ req, notFound }) => {
  const animation = giftEffect(req.param('file').replace(/\.svga$/, ''))
  return animation ? file(animation, 'application/octet-stream', req) : notFound()
})

app.get('/sample/icon/:file', ({ req, notFound }) => {
  const tile = iconTile(req.param('file').replace(/\.svg$/, ''))
  return tile ? picture(tile) : notFound()
})
