import { expect, test } from 'vitest'
import { parseCustom } from './cards'
import { presenceKey, toMember } from './targets'

const parse = (data: string | object, extension = '') =>
  parseCustom({
    conversationType: 'C2C',
    payload: { data: typeof data === 'string' ? data : JSON.stringify(data), description: '', extension },
  })
const call = (actionType: number, inner: object = {}, more: object = {}) => ({
  businessID: 1,
  actionType,
  data: JSON.stringify(inner),
  ...more,
})

test.for([
  [call(1, { call_end: 0 }), '通话时长：00:00'],
  [call(1, { call_end: 9 }, { groupID: 'a' }), '结束群聊'],
  [call(1), '发起通话'],
  [call(3, { data: { cmd: 'switchToVideo' } }), '切换视频通话'],
  [{ callType: 1, RecommendedIM: 2 }, '视频通话'],
  [{ businessID: 'group_create', content: '创建群聊' }, '创建群聊成功'],
  [{ businessID: 7 }, '[自定义消息]'],
  ['share', '[自定义消息]'],
  ['constructor', '[自定义消息]'],
] as const)('%j reads %s', ([data, text]) => expect(parse(data)).toMatchObject({ text }))

test('fields that are missing or of the wrong kind are empty', () => {
  expect(parse('order', '{"title":{}}')).toMatchObject({ type: 'order', title: '', price: '0' })
  expect(parse('share', '{"type":{"toString":1}}')).toMatchObject({ type: 'share', nums: 0 })
  expect(parse('wordChain', '{"join":[null]}')).toMatchObject({ join: [{ nickname: '' }] })
})

test('the ids of a presence key are compared as numbers', () => {
  expect([presenceKey(100, toMember(12)), presenceKey(12, toMember(100))]).toEqual(['chat12-100', 'chat12-100'])
})
