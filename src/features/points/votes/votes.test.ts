import { allArticles } from '@server/world/content/articles'
import {
  ballotsFor,
  entriesBy,
  entriesOf,
  entryById,
  rankingOf,
  runningEntryOf,
  SampleVote,
  voteById,
} from '@server/world/points/votes'
import { memberById } from '@server/world/account/members'
import { daysAgo, drop } from '@server/world/state'
import { CLIENT, COUNSELLOR, startApp } from '@test/app'
import { ask } from '@test/asking'
import { unheard } from '@test/network'
import { peer } from '@test/peers'
import { expect, onTestFinished, test, vi } from 'vitest'
import { executeVote } from '@/features/content/articles/api'
import { type Share, social } from '@/platform/social'
import { myEntries, participate } from './api'

const VOTE = '/pages/vote/index-item'
const RANKING = '/pages/vote/ranking-list'
const CHOOSER = '/pages/vote/article_radio'
const MANAGEMENT = '/pages/vote/my/Activity-management/Activity-management'
const BELOW = '/pages/seachGo/index'

const best = (voteId: number) => rankingOf(voteById(voteId)!)[0]!.entry

test.for([
  ['a running members’ vote', () => SampleVote.stories, {}, ['距离活动结束还有', '排行榜', '报名活动'], ['课程时间', '投票记录']],
  ['a course', () => SampleVote.course, {}, ['课程时间：21天', '课程详情', '分享邀请投票'], ['排行榜', '我的报名']],
  ['one that has ended', () => SampleVote.ended, {}, ['已结束', '我的报名'], ['报名活动', '分享邀请投票']],
  [
    'somebody’s entry',
    () => best(SampleVote.stories).id,
    { my_vote: 'my_vote' },
    ['第1名', '投票记录', '立即投票', '报名活动'],
    ['总预览', '排行榜'],
  ],
  [
    'an entry that has missed its goal',
    () => entriesOf(voteById(SampleVote.missed)!)[3]!.id,
    { activity_details: 'activity_details' },
    ['未完成', '林晓'],
    ['分享邀请投票'],
  ],
] as const)('%s', async ([, id, mode, shown, missing]) => {
  const app = await startApp(VOTE, { id: id(), ...mode }, { as: CLIENT })
  for (const text of shown) expect(app.text()).toContain(text)
  for (const text of missing) expect(app.text()).not.toContain(text)
})

test('who signs up can ask for votes at once, by a link to the new entry', async () => {
  const sent: Share[] = []
  const spy = vi.spyOn(social, 'share').mockImplementation(async share => (sent.push(share), true))
  onTestFinished(() => spy.mockRestore())
  const app = await startApp(VOTE, { id: SampleVote.stories }, { as: COUNSELLOR })
  await app.tap('报名活动')
  expect(app.toast()).toBe('报名成功')
  await app.wait(800)
  expect([app.route(), app.text().includes('暖心故事评选')]).toEqual([MANAGEMENT, true])
  await app.back()
  await app.tap('分享邀请投票')
  await app.tap('微信好友')
  const [entry] = entriesBy(memberById(2)!)
  expect(sent[0]).toMatchObject({ title: '暖心故事评选', summary: '【苏静宜】邀请你参加活动' })
  expect(sent[0]!.link).toMatch(new RegExp(`#/pages/vote/index-item\\?id=${entry!.id}&my_vote=my_vote$`))
})

test('an article vote is entered with an own article', async () => {
  const app = await startApp(VOTE, { id: SampleVote.articles }, { as: COUNSELLOR })
  await app.tap('报名活动')
  await app.tap('提交')
  expect([app.route(), app.toast()]).toEqual([CHOOSER, '请选择文章'])
  await app.type('请输入要搜索的内容...', '咨询师会问你')
  await app.tap('搜索')
  expect(app.all('[role=radio]')).toHaveLength(1)
  app.all('[role=radio]')[0]!.click()
  await app.tap('提交')
  expect(app.toast()).toBe('报名成功')
  await app.wait(1000)
  expect(app.routes()).toEqual([VOTE, MANAGEMENT])
  expect(runningEntryOf(13)?.memberId).toBe(2)
  expect(app.text()).toContain('0票')
  await app.back()
  expect(app.text()).toContain('我的文章')
})

test('a search keeps the best three, and a pull brings the ranking back', async () => {
  const app = await startApp(RANKING, { activity_id: SampleVote.stories }, { as: CLIENT })
  const rows = () => app.all('.card > .entry').length
  const winner = memberById(best(SampleVote.stories).memberId)!.nickname
  await app.type('搜索...', '陈知远')
  await app.tap('搜索')
  expect([rows(), app.text().includes(winner)]).toEqual([1, true])
  const place = rankingOf(voteById(SampleVote.stories)!).findIndex(({ entry }) => entry.memberId === 3) + 1
  expect([place > 3, app.all('.card > .entry')[0]!.textContent]).toEqual([true, expect.stringContaining(`第${place}名`)])
  await app.type('搜索...', winner)
  await app.tap('搜索')
  const count = ballotsFor(best(SampleVote.stories)).length
  await app.tap('投票')
  expect(app.text().match(new RegExp(`\\b${count + 1}\\b`, 'g'))).toHaveLength(2)
  await app.type('搜索...', '陈知远')
  await app.tap('搜索')
  await app.tap('加入群聊')
  expect(app.query()).toEqual({ member_id: '3' })
  await app.back()
  await app.pullDown()
  expect(rows()).toBe(10)
  await app.scrollToEnd()
  await app.scrollToEnd()
  expect([rows(), app.text().includes('没有更多数据了~')]).toEqual([25, true])
})

test('a vote is counted in the row, and only once a day', async () => {
  const app = await startApp(RANKING, { activity_id: SampleVote.stories }, { as: COUNSELLOR })
  const entry = best(SampleVote.stories)
  const count = ballotsFor(entry).length
  await app.tap('投票')
  expect([app.toast(), app.text().includes(`${count + 1}票`)]).toEqual(['投票成功', true])
  await app.wait(600)
  await app.tap('投票')
  expect([app.toast(), ballotsFor(entry).length]).toEqual(['今天已经投过票了，明天再来吧', count + 1])
  vi.setSystemTime(Date.now() + 86_400_000)
  await app.tap('投票')
  expect([app.toast(), ballotsFor(entry).length]).toEqual(['投票成功', count + 2])
})

test('a vote from an entry’s own page shows there at once, among the voters too', async () => {
  const entry = best(SampleVote.stories)
  const app = await startApp(VOTE, { id: entry.id, my_vote: 'my_vote' }, { as: COUNSELLOR })
  const count = ballotsFor(entry).length
  expect(app.text()).not.toContain('苏静宜')
  await app.tap('立即投票')
  expect([app.toast(), app.text().includes(`${count + 1}票`), app.text().includes('苏静宜')]).toEqual(['投票成功', true, true])
})

test('whoever is voted for in a members’ vote sees it on their open page, in a box that other votes lack', async () => {
  const entry = best(SampleVote.stories)
  const app = await startApp(
    VOTE,
    { id: entry.id, activity_details: 'activity_details' },
    { as: memberById(entry.memberId)!.mobile },
  )
  const count = ballotsFor(entry).length
  expect(app.text()).toContain(`${count}票`)
  await ask(2, executeVote, { activity_id: SampleVote.stories, participant_id: entry.id })
  await app.wait(100)
  expect(app.all('.votes')[0]!.textContent).toBe(`${count + 1}票`)

  for (const other of [entriesOf(voteById(SampleVote.course)!)[0]!, runningEntryOf(24)!]) {
    await app.open(VOTE, { id: other.id, my_vote: 'my_vote' })
    expect([app.text(), app.all('.votes')]).toEqual([expect.stringContaining('投票记录'), []])
  }
})

test('places that a vote has changed are shown at once, to whoever is overtaken too', async () => {
  const [, second, third] = rankingOf(voteById(SampleVote.stories)!)
  const vote = { activity_id: SampleVote.stories, participant_id: third!.entry.id }
  const nameOf = ({ entry }: typeof second & object) => memberById(entry.memberId)!.nickname
  const overtaken = { as: memberById(second!.entry.memberId)!.mobile }
  const app = await startApp(VOTE, { id: second!.entry.id, activity_details: 'activity_details' }, overtaken)
  expect(app.text()).toContain('第2名')
  for (const voter of [1, 2]) await ask(voter, executeVote, vote)
  await app.wait(100)
  expect(app.text()).toContain('第3名')

  await app.open(RANKING, { activity_id: SampleVote.stories })
  const names = () => app.all('.card > .entry b').map(name => name.textContent)
  expect(names().slice(1, 3)).toEqual([nameOf(third!), nameOf(second!)])
  await app.tap('投票', 2)
  // The second half of a double tap finds somebody else in that row.
  await app.tap('投票', 2)
  expect(names().slice(1, 3)).toEqual([nameOf(second!), nameOf(third!)])
})

test('a friend who came by the link signs in for the vote, and is back there to give it', async () => {
  const entry = best(SampleVote.stories)
  const app = await startApp(VOTE, { id: entry.id, my_vote: 'my_vote' })
  const count = ballotsFor(entry).length
  await app.tap('立即投票')
  await app.wait(600)
  expect(app.route()).toBe('/pages/login/new_login/login')
  await app.type('请输入手机号', COUNSELLOR)
  await app.type('请输入密码', 'quarni123')
  await app.tap('登录')
  await app.wait(2000)
  expect(app.route()).toBe(VOTE)
  await app.tap('立即投票')
  expect([app.toast(), ballotsFor(entry).length]).toEqual(['投票成功', count + 1])
})

test('who has signed up elsewhere is told so, and can ask for votes', async () => {
  const app = await startApp(VOTE, { id: SampleVote.stories }, { as: COUNSELLOR })
  await ask(2, participate, { activity_id: SampleVote.stories })
  await app.tap('报名活动')
  expect([app.toast(), !!app.find('分享邀请投票')]).toEqual(['您已报名该活动', true])
})

test('an article whose sign-up went unheard can be sent again', async () => {
  const app = await startApp(CHOOSER, { activity_id: SampleVote.articles }, { as: COUNSELLOR })
  app.reply('/Vote/participant', unheard(participate))
  app.all('[role=radio]')[0]!.click()
  await app.tap('提交')
  expect(app.toast()).toBe('网络连接失败')
  app.reply('/Vote/participant', 'normal')
  await app.tap('提交')
  const own = entriesBy(memberById(2)!)
  expect([app.toast(), own.length, ballotsFor(own[0]!)]).toEqual(['报名成功', 1, []])
})

test('what the server refuses', async () => {
  await startApp()
  const [running, ended] = [best(SampleVote.stories), best(SampleVote.ended)]
  const votes = [
    { activity_id: SampleVote.course, participant_id: running.id },
    { activity_id: SampleVote.ended, participant_id: ended.id },
  ]
  const signUps = [
    { activity_id: SampleVote.ended },
    { activity_id: SampleVote.course },
    { activity_id: SampleVote.articles },
    { activity_id: SampleVote.articles, article_id: 5 },
  ]
  const said = [
    ...(await Promise.all(votes.map(fields => ask(1, executeVote, fields)))),
    ...(await Promise.all(signUps.map(fields => ask(1, participate, fields)))),
  ]
  expect(said.map(({ msg }) => msg)).toEqual([
    '参赛作品不存在',
    '活动已结束',
    '活动已结束',
    '您已报名该活动',
    '请选择自己的文章',
    '请选择自己的文章',
  ])
})

test('an entry goes with its article', async () => {
  await startApp()
  const entry = runningEntryOf(24)!
  drop(allArticles(), ({ id }) => id === 24)
  expect([entryById(entry.id), runningEntryOf(24)]).toEqual([undefined, undefined])
})

test('only for a running entry votes are asked', async () => {
  const app = await startApp(BELOW, {}, { as: CLIENT })
  const counsellor = await peer('2')
  await app.open(MANAGEMENT, { isfalg: 58, groupID: 2, grType: 'C2C' })
  await app.tap('已完成')
  expect(app.text()).not.toMatch(/发送|邀请投票/)
  await app.tap('已结束')
  expect(app.toast()).toBe('活动已结束')
  await app.tap('进行中')
  await app.tap('发送')
  expect(app.toast()).toBe('分享成功')
  await app.wait(800)
  const { extension } = counsellor.heard.received[0]!.payload as { extension: string }
  const [entry] = entriesOf(voteById(SampleVote.course)!)
  expect([app.route(), JSON.parse(extension)]).toEqual([
    BELOW,
    {
      pageUrl: `${VOTE}?id=${entry!.id}&my_vote=my_vote`,
      type: 1,
      imageUrl: '/sample/cover/1.svg',
      title: '正念二十一天，一起练习',
    },
  ])
})

test('a vote that ends moves its entries to another tab', async () => {
  await startApp()
  const tabs = async () =>
    Promise.all(
      ([1, 2, 3] as const).map(async type => (await ask(1, myEntries, { type, page: 1, limit: 10 })).response_data?.count),
    )
  const before = await tabs()
  voteById(SampleVote.course)!.ends = daysAgo(0)
  expect([before, await tabs()]).toEqual([
    [1, 2, 1],
    [0, 3, 1],
  ])
})
