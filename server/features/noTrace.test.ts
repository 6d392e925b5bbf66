/**
 * Whoever is blocked is gone: past a block no answer of this server names the one to the other, and nothing that the one
 * does is heard by the other.
 */
import { answeredPaths, watching } from '@server/frame'
import server from '@server/index'
import { accountOf } from '@server/messaging/accounts'
import { acceptPushLine } from '@server/messaging/pushes'
import { allRoutes } from '@server/routeList'
import { block } from '@server/world/account/blocks'
import { memberById, members, tokenOf } from '@server/world/account/members'
import { resetWorld } from '@server/world/state'
import { expect, test } from 'vitest'

/** Two counsellors, of whom the second is an anchor too. */
const READERS = [2, 3]

/** Endpoints that still name somebody across a block, by the reason. */
const STAYS = {
  'one has paid the other': [
    '/Api/ChatRoom/getRooomInfo',
    '/BelvProject/my_course_list',
    '/CaseRecord/CaseRecordInfo',
    '/ChatRoom/xunlian',
    '/Comment/getCommentList',
    '/Demand/DemandManagement/getDemandList',
    '/Evaluation/visitorAppraisal',
    '/FloorClass/getClassInfoV1',
    '/FloorClass/getSponsorStudentListdataV2',
    '/GiveProject/getMyGiveProjectRecord',
    '/LiveTicket/myLiveTicket',
    '/Myorder/OfflineNotification',
    '/Receiving/myReceivingList',
    '/Rozavod/mySignedSalon',
    '/Saleorder/mySaleAllOrder',
    '/Saleorder/sale_order_list',
    '/SuperviseGroup/GroupHaveList',
    '/VipGive/getMyGiveVip',
    '/myorder/caseWriteOffApply',
    '/myorder/caseWriteOffList',
    '/saleorder/saleorder/sale_detail_list',
  ],
  'one earns by the other': [
    '/ActiveVip/getPromotionList',
    '/Integral/PromotionList',
    '/Integral/getIntegralInfo',
    '/Project/getProjectActivity',
    '/Shop/getRetailList',
    '/SmallShop/myShopCustomer',
    '/SmallShop/myShopCustomerOrder',
    '/User/get_tuijianren',
    '/User/mySonOrder',
    '/User/my_promote_csv',
    '/store/store/store_laffiliation_list',
    '/store/store/store_order',
    '/store/store/store_order_sub',
    '/user/my_promote',
  ],
  'whoever runs a group or a live knows who is there, and those in a group hear them': [
    '/GroupWatermark/myStat',
    '/Lives/LiveRecord/exportRecordSign',
    '/Lives/LiveRecord/getQnliveVisitorList',
    '/Lives/LiveRecord/userSignInList',
    '/api/delGroupListData',
    '/api/editGroupListData',
    '/api/getGroupRecord',
    '/api/getGroupRecordNew',
    '/api/kickGroupPart',
    '/lives/LiveLuckybag/getRecordWinList',
  ],
  'it tells whose an id is, which what was paid for needs': [
    '/AppMember/getIdentity',
    '/AppMember/getMemberIdentity',
    '/Lives/User/getUserInfo',
  ],
  'one lists them oneself: the blocked ones, and the own accounts': ['/User/getMemberSwitchList', '/Website/getShieldList'],
  'the platform presents its people, and looks after its lives': [
    '/Live/getLiveCouponCondition',
    '/OfficialWebsite/OfficialList',
  ],
}

/** What is sent in each field of a request: the values that the screens' examples have for it. */
const samples: Record<string, Set<string>> = { id: new Set(['1', '2', '3', '202']) }
for (const [name, value] of allRoutes().flatMap(({ query }) => Object.entries(query)))
  (samples[name] ??= new Set()).add(String(value))
// For the pages, `sid` is called `open_id`.
samples.sid = samples.open_id!

/** Fields that narrow a list. They stay empty, so that it holds as much as possible. */
const NARROWS = /^page$|keyword|search|title|date|^(province|city|area)_id$/

const markOf = (id: number) => `〖${id}〗`

/** Puts a block between the reader and every second member. Through the others the two might still learn of each other. */
function part(reader: number, heard: string[]) {
  resetWorld()
  const apart = members().filter(({ id }, index) => id !== reader && index % 2 === 0)
  for (const [index, member] of apart.entries()) {
    const mark = markOf(member.id)
    Object.assign(member, { nickname: mark, name: mark, head_img: mark })
    if (index % 2) block(reader, member.id)
    else block(member.id, reader)
    // News of a member's own list of conversations isn't counted: it may name the reader.
    const line = { send: (text: string) => void (text.includes('"news":"conversations"') || heard.push(text)), close() {} }
    accountOf(String(member.id)).lines.add(line)
    acceptPushLine(line).heard(tokenOf(member))
  }
  Object.assign(memberById(reader)!, { nickname: markOf(reader), name: markOf(reader) })
  return apart.map(({ id }) => markOf(id))
}

test('past a block no answer names the other, and no word reaches them', { timeout: 1_200_000 }, async () => {
  const left = new Set<string>()
  for (const reader of READERS)
    for (const address of answeredPaths()) {
      const heard: string[] = []
      const marks = part(reader, heard)
      // Whatever field the endpoint reads is empty at first, and then holds one sample after the other.
      for (let turn = 0, turns = 1; turn < turns; turn++) {
        const valueOf = (name: string) => {
          if (/^(num|limit)$/.test(name)) return '99'
          if (NARROWS.test(name)) return ''
          const values = [...(samples[name] ?? samples.id!)]
          turns = Math.max(turns, values.length + 1)
          return turn ? values[(turn - 1) % values.length] : ''
        }
        let path = ''
        watching.step = step => {
          path = step.path
          step.fields = new Proxy({}, { get: (_, name: string) => valueOf(name) })
          return () => {}
        }
        const body = new URLSearchParams({ access_token: tokenOf(memberById(reader)!) })
        const reply = await server.fetch(new Request(`http://local${address}`, { method: 'POST', body }))
        watching.step = undefined
        // The assistant's replies stream slowly and name nobody, so they aren't read.
        const text = reply.headers.get('content-type')?.includes('event-stream') ? '' : await reply.text()
        if (marks.some(mark => text.includes(mark)) || heard.some(news => news.includes(markOf(reader)))) left.add(path)
      }
    }
  const declared = Object.values(STAYS).flat()
  expect([...left].filter(path => !declared.includes(path))).toEqual([])
  // Otherwise hardly any answer has named somebody, and the test proves nothing.
  expect(left.size).toBeGreaterThan(declared.length / 2)
})
