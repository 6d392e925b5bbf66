import { expect, test } from 'vitest'
import type { RoomEvent } from '@/platform/im'
import { decode, decodeMarks, encode, encodeMarks } from './protocol'

const [SYSTEM, OWNER, VIEWER] = ['administrator', '3', '1']

function heard(userID: string, said: { text: string } | { data: unknown; extension?: string }) {
  const origin = { id: 'm1', from: { userID, nick: '', avatar: '' } }
  const data = 'data' in said && (typeof said.data === 'string' ? said.data : JSON.stringify(said.data))
  const event: RoomEvent =
    'text' in said
      ? { ...origin, kind: 'text', ...said }
      : { ...origin, kind: 'custom', extension: '', ...said, data: data || '' }
  return decode(event, { systemAccount: SYSTEM, ownerId: OWNER })
}

test.for([
  [SYSTEM, '{"type":"close","news":"违规"}', { kind: 'close', text: '违规' }],
  [SYSTEM, '{"type":"administrator","news":"今晚维护"}', { kind: 'official', text: '今晚维护' }],
  [SYSTEM, '{"type":"MuteAllMember","data":"1"}', { kind: 'MuteAllMember', on: true }],
  [SYSTEM, '{"type":"luckybag_draw","win_list":[null,{"member_id":1}]}', { winners: [{ member_id: 1 }] }],
  [SYSTEM, '欢迎', { kind: 'official', text: '欢迎' }],
  [SYSTEM, '{ "type":"close"}', { kind: 'official' }],
  [OWNER, '{"type":"close","news":"x"}', { kind: 'line', text: '{"type":"close","news":"x"}' }],
] as const)('the text of %s, %s', ([from, text, message]) => expect(heard(from, { text })).toMatchObject(message))

test.for(['{"type":"kick"}', '{"type":"close"', '{"type":"coupons","data":null}', '{"type":"luckybag","news":"x"}'])(
  'the control text %s shows nothing',
  text => expect(heard(SYSTEM, { text })).toBeUndefined(),
)

test.for([
  [{ type: 'seckill', item_type: 3, id: 7, shelves: 1 }, [OWNER]],
  [{ type: 'LianmaiChecked', role: 51 }, [OWNER]],
  [{ type: 'AudienceEffectsChecked', role: 509 }, [OWNER]],
  [{ type: 'Previewppt', more_lex: 0, currentSlide: 2 }, [SYSTEM, OWNER]],
  [{ type: 'Prexain', id: 7, istype: 3 }, [SYSTEM, OWNER]],
  [{ type: 'gift', gift_id: 1, gift_num: 2 }, [SYSTEM, OWNER, VIEWER]],
  [{ type: 'LianmaiChecked', role: 508 }, []],
  [{ type: 'gift', gift_id: {} }, []],
  ['[', []],
  ['null', []],
] as const)('whose word counts for %j', ([data, senders]) =>
  expect([SYSTEM, OWNER, VIEWER].filter(from => heard(from, { data }))).toEqual(senders),
)

test("only the owner's signal can be about somebody else", () => {
  const { data } = encode.signal(18, '9')
  expect(heard(OWNER, { data })).toMatchObject({ kind: 'anchorSignal', role: 18, userId: '9' })
  expect(heard(VIEWER, { data })).toEqual({ kind: 'viewerSignal', role: 18, from: expect.objectContaining({ userId: VIEWER }) })
})

test('whiteboard data is passed on unread', () =>
  expect(heard(OWNER, { data: '{"type":"praise"', extension: 'TXWhiteBoardExt' })).toMatchObject({
    kind: 'whiteboard',
    data: '{"type":"praise"',
  }))

test('what other clients read on the wire', () => {
  expect(encode.praise()).toEqual({ data: '{"type":"praise"}', high: false })
  expect(encode.signal(5)).toEqual({ data: '{"type":"UserLianmai","role":5}', high: true })
  const anchor = { userId: '2', nickName: '林', faceUrl: '', roomId: 'R2' }
  expect(JSON.parse(encode.invite(1, 'R3', [{ ...anchor, hasPicture: true, silenced: true }]).data).arr_An).toEqual([
    { ...anchor, isVideoAvailable: true, isVoiceAvailable: true, isMuted: false, HouseOwner: true },
  ])
  expect(encodeMarks([{ userId: '2', muted: true }])).toBe('[{"userId":"2","A":true,"V":true,"IsMute":false}]')
  expect(['[{"userId":2,"A":true},7]', '{}', '[', undefined].map(decodeMarks)).toEqual([
    [{ userId: '2', muted: true }],
    [],
    [],
    [],
  ])
})
