import { expect, test } from 'vitest'
import { CLIENT, COUNSELLOR, type Phone, site } from './site'

const LIST = '/TUIKit/TUI-Conversation/conversation/conversation'
const CHAT = '/TUIKit/TUI-Chat/chat'

async function tapThrough(phone: Phone, ...texts: string[]) {
  for (const text of texts) await phone.tap(text)
}

/** Taps a switch. Its row has the same label and comes first, so the switch is the second match. */
const flip = (phone: Phone, label: string) => phone.tap(label, 1)

const timesShown = async (phone: Phone, text: string) => (await phone.text()).split(text).length - 1

test('a group is founded, joined on approval, muted and left by removal, in two browsers', async () => {
  const [owner, client] = await Promise.all([site.open(LIST, { as: COUNSELLOR }), site.open(LIST, { as: CLIENT })])
  await tapThrough(owner, '更多功能', '创建群聊', '已阅读并同意')
  await owner.type('请输入群名称', '早起打卡')
  await owner.tap('立即创建')
  await owner.sees('创建群聊成功')
  await tapThrough(owner, '聊天设置', '群管理')
  await flip(owner, '申请加群确认')
  await owner.tap('返回')

  await client.tap('搜索用户名、昵称')
  await client.type('搜索用户名、昵称', '早起')
  await client.page.keyboard.press('Enter')
  await Promise.all([client.sees('发送成功，需等待管理同意'), client.tap('+ 加入')])
  await tapThrough(owner, '群管理', '进群申请', '同意', '返回')

  await tapThrough(client, '取消', '早起打卡')
  await client.sees('"林晓" 加入了群聊')
  await flip(owner, '群成员禁言')
  await expect.poll(() => client.page.locator('.page.top').innerHTML()).toContain('禁言中')
  await client.page.reload()
  await client.sees('本群已开启群成员禁言')
  expect([await timesShown(client, '加入了群聊'), await timesShown(client, '本群已开启群成员禁言')]).toEqual([1, 1])

  await tapThrough(owner, '返回', '查看全部')
  await owner.tap('移出')
  await Promise.all([client.sees('你被移出了群聊'), owner.tap('确定')])
  await client.reaches(LIST)
  expect(await client.text()).not.toContain('早起打卡')
})

test('a roll call is answered, and the same card lists two in both chats', async () => {
  const chat = `${CHAT}?conversationID=GROUPcircle-1`
  const [owner, client] = await Promise.all([site.open(chat, { as: COUNSELLOR }), site.open(chat, { as: CLIENT })])
  await client.tap('立即接龙')
  expect(await client.find('请输入接龙内容').inputValue()).toBe('到')
  await Promise.all([client.sees('接龙成功'), client.tap('发送')])
  await client.reaches(CHAT)
  for (const phone of [owner, client]) {
    await phone.sees('已有2人参加')
    expect([await timesShown(phone, '人参加'), await timesShown(phone, '已参加群接龙')]).toEqual([1, 1])
  }
})
