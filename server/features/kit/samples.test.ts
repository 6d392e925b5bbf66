import { expect, test } from 'vitest'
import server from '@server/index'
import { COVER_KINDS } from '@server/samples/covers'

const get = (path: string, headers = {}) => server.fetch(new Request(`http://local${path}`, { headers }))

test.each(['banner/1', 'poster/1'])('the words of %s cannot become markup', async picture => {
  const drawing = await (await get(`/sample/${picture}.svg?title=<script>&text=</text><a>`)).text()
  expect(drawing).toContain('&#60;script&#62;')
  expect(drawing).not.toMatch(/<script|<a>/)
})

test.each(COVER_KINDS)('neighbours of the kind %s have different covers', async kind => {
  const drawings = await Promise.all(
    Array.from({ length: 12 }, async (_, id) => (await get(`/sample/cover/${kind}/${id}.svg`)).text()),
  )
  expect(new Set(drawings).size).toBe(drawings.length)
  expect(drawings.filter(drawing => drawing.includes('undefined'))).toEqual([])
})

test.each([
  ['bytes=0-3', 206, 4],
  ['bytes=-10', 206, 10],
  ['bytes=1536040-', 206, 4],
  ['bytes=99999999-', 416, 0],
])('a recording answers the range %s', async (range, status, length) => {
  const reply = await get('/sample/audio/1.wav', { range })
  expect([reply.status, (await reply.arrayBuffer()).byteLength]).toEqual([status, length])
})

test.each(['/sample/icon/constructor.svg', '/sample/cover/x.svg'])('%s is not found', async path => {
  expect((await get(path)).status).toBe(404)
})
