import { expect, test } from 'vitest'
import { replyReader } from './replyStream'

const piece = (text: string) => `data: ${JSON.stringify({ text })}\n`

test.for([
  ['all three forms', ['data: {"choices":[{"delta":{"content":"a"}}]}\ndata: {"text":"b"}\n', 'data: {"content":"c"}\n'], 'abc'],
  ['a line split over two arrivals', ['data: {"te', 'xt":"a"}', '\n'], 'a'],
  ['lines ended by a carriage return too', ['data: {"text":"a"}\r\n\r\ndata: {"text":"b"}\r\n'], 'ab'],
  ['a broken line, a comment and another field', [`data: {"text":\n: ping\nevent: x\n${piece('a')}`], 'a'],
  ['nothing after the end mark', [`${piece('a')}data: [DONE]\n${piece('b')}`, piece('c')], 'a'],
  ['a last line that was left open', [piece('a'), 'data: {"text":"b"}'], 'ab'],
  ['a refusal between pieces', [`${piece('a')}data: {"code":"0","msg":"太忙了"}\n`], 'a!太忙了'],
  ['a refusal without a stream', ['{"code":-1,"msg":"未登录"}'], '!未登录'],
  ['a page that is no answer', ['<h1>502</h1>\n'], ''],
] as const)('a reply of %s', ([, arrivals, heard]) => {
  let said = ''
  const reader = replyReader({ text: text => (said += text), refused: ({ msg }) => (said += `!${msg}`) })
  arrivals.forEach(reader.read)
  reader.close()
  expect(said).toBe(heard)
})
