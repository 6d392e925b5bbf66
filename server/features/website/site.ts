/** What the site shows besides its courses, and the applications that visitors send. */
import * as api from '@/features/website/site/api'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { banner, cover, face, icon } from '@server/samples/addresses'
import { box, disc, gradient, shape, stroke, svg, words } from '@server/samples/drawing'
import { inlinePicture } from '@server/samples/inline'
import { memberById } from '@server/world/account/members'
import { COUNSELLOR_IDS } from '@server/world/account/townsfolk'
import { PROJECT_CATEGORIES } from '@server/world/courses/offlineCourses'
import { escaped } from '@server/world/help/documents'
import { state } from '@server/world/state'

examples({
  '/website/index/index': { visitors: true },
  '/website/counselor/counselor': { visitors: true },
  '/website/about/about': { visitors: true },
  '/website/instructor/instructor': { visitors: true },
  '/website/student-detail/student-detail': { query: { id: 1 }, visitors: true },
})

const BUTTON = inlinePicture(
  svg(
    220,
    60,
    box(0, 0, 220, 60, '#b84a00', 30) +
      words(110, 38, '预约免费试听', { size: 23, fill: '#fff', width: 190, centred: true, bold: true }),
  ),
)
const MOTTO = inlinePicture(
  svg(
    900,
    200,
    box(0, 0, 900, 200, '#fffaf2', 24, 0.86) +
      words(450, 92, '每一个人，都值得被好好倾听', { size: 46, fill: '#7d3f2f', width: 820, centred: true, bold: true }) +
      words(450, 148, '学会倾听，从理解自己开始', { size: 26, fill: '#7d3f2f', width: 820, centred: true }),
  ),
)
const CALM = inlinePicture(
  svg(
    1600,
    600,
    gradient('sky', '#fff3e6', '#ffe4d1', 0, 600) +
      box(0, 0, 1600, 600, 'url(#sky)') +
      disc(1360, 90, 240, '#fff', 0.4) +
      disc(180, 560, 300, '#fff', 0.35) +
      stroke('M-20 470q420-150 820-20t820-60', '#f7bfa0', 3, 0.6) +
      stroke('M-20 510q420-150 820-20t820-60', '#f7bfa0', 3, 0.4),
  ),
)

const FOOT = inlinePicture(
  svg(
    1600,
    170,
    gradient('sky', '#f4f8f4', '#dcece2', 0, 150) +
      box(0, 0, 1600, 170, 'url(#sky)') +
      disc(1180, 74, 34, '#ffd9a8') +
      shape('M0 96q220-60 460-14t440-22q260-40 420 14t280-18V170H0z', '#bddccb') +
      shape('M0 128q260-56 520-10t500-14q330-34 580 18V170H0z', '#8dbda4') +
      shape('M0 152q330-42 700-8t900-6V170H0z', '#33403c'),
  ),
)

const highlight = (picture: string, tit: string, txt: string): api.Highlight => ({ img: icon(picture), tit, txt })

answer(api.siteContent, () => ({
  data: {
    img_swiper: banner(1, '学一门照顾心灵的手艺', '催眠、咨询与家庭教育，从零开始的系统课程'),
    shiy: BUTTON,
    nav_data: [
      highlight('book-2', '系统课程', '从基础到督导，循序渐进'),
      highlight('group-3', '小组陪练', '每周一次，练到会为止'),
      highlight('certificate-2', '结业证书', '通过考核，学有所证'),
      highlight('headphone', '在线直播', '在家上课，随堂提问'),
    ],
    shiy2: banner(13),
    shiy3: MOTTO,
    shiy5: CALM,
    tit3: '一个人学，有一群人陪',
    tit4: '从第一堂课到第一位来访者，我们都在。',
    nav_33: [
      highlight('user-heart', '学习顾问', '一对一安排学习计划'),
      highlight('chat-3', '随堂答疑', '讲师每周在线回答'),
      highlight('heart', '实习机会', '在督导下接待来访者'),
    ],
    tit6: '申请免费试听',
    tit7: '留下联系方式，学习顾问会在一个工作日内与您联系。',
    tit8: '告诉我们您想学什么',
    shiy7: cover(8),
    shiy6: FOOT,
  },
}))

answer(api.siteFooter, () => ({
  data: {
    copy: '© 2026 Quarnivox 版权所有',
    icp: '示例备00000000号',
    nav_44: PROJECT_CATEGORIES.map(([name, picture], index) => ({ id: index + 1, name, thumb: icon(picture) })),
  },
}))

const TEACHERS = [
  '催眠治疗 18 年\n个案 6000 小时\n《安静的力量》作者',
  '家庭治疗师\n督导师\n大学客座讲师',
  '情绪与睡眠\n认知行为取向\n医院合作专家',
  '青少年心理\n学校辅导 12 年\n家长课堂主讲',
  '创伤与哀伤陪伴\n危机干预培训师',
  '正念减压导师\n企业心理顾问',
  '亲密关系咨询\n情绪取向伴侣治疗',
  '表达性艺术治疗\n儿童团体带领者',
]

/** Title, origin, and the paragraphs. */
const STORIES: [string, string, string[]][] = [
  [
    '四十岁，我重新学会了睡觉',
    '催眠基础三十讲 · 学员林女士',
    [
      '有两年时间，我每天凌晨三点准时醒来。白天开会，夜里算账，身体像一台关不掉的机器。',
      '报名的时候我并不相信催眠，只是想找一件睡不着时能做的事。第一周的练习很简单：躺下，把注意力放在脚趾上。',
      '第三周的一个晚上，我听着录音，再睁眼时天已经亮了。后来我明白，不是录音有多神奇，而是我终于允许自己停下来。',
    ],
  ],
  [
    '儿子把房门打开了一条缝',
    '青春期沟通课 · 学员周先生',
    [
      '孩子上初二以后，我们之间只剩三句话：吃饭、写作业、别玩手机。',
      '课上老师让我们做一件事：一周之内，只问问题，不给建议。第五天，他忽然说：“爸，你最近怎么不讲道理了？”',
      '现在他的房门还是关着，不过留了一条缝。',
    ],
  ],
  [
    '从会计到倾听者',
    '心理咨询基础技能 · 学员陈女士',
    [
      '我做了十五年会计，擅长找出哪里不对。学咨询的第一课，是学着不去纠正别人。',
      '第一次模拟会谈，我说得太多；第十次，我学会了等。去年冬天，我在社区开始了每周一次的倾听志愿服务。',
    ],
  ],
  [
    '演讲前的三次呼吸',
    '正念减压线上课 · 学员赵先生',
    [
      '每次上台前，我的手都会抖。八周课程没有让紧张消失，它教我和紧张一起上台。',
      '现在我会在门口停下来，呼吸三次，然后推门进去。',
    ],
  ],
  [
    '和妈妈的第一次长谈',
    '温和而坚定的家长课 · 学员吴女士',
    [
      '我是为了孩子来学的，最先改变的却是我和母亲的关系。',
      '老师说，我们怎样被对待，就容易怎样对待孩子。那个周末我给母亲打了两个小时的电话，第一次没有吵起来。',
    ],
  ],
  [
    '疲惫的护士，夜里的十分钟',
    '情绪急救入门 · 学员何女士',
    [
      '急诊室的夜班没有安静的时候。我把十个练习抄在卡片上，放进口袋。',
      '最常用的是第四个：洗手的时候，只洗手。十分钟不到，人就回来了。',
    ],
  ],
  ['退休以后，我当了助教', '催眠师系统进阶 · 学员孙先生', []],
]
const day = (index: number) => `2026-0${6 - (index % 5)}-${10 + index * 2}`

const APPLICATION = [
  `<h2>谁可以申请</h2><ul><li>完成平台任一咨询或催眠课程，并通过结业考核</li><li>持有相关专业学历或培训证明</li><li>认同保密、尊重与不伤害的职业伦理</li></ul>`,
  `<h2>申请流程</h2><ol><li>在 APP“我的 - 我的认证”中提交资料</li><li>平台在五个工作日内完成初审</li><li>参加一次线上面谈</li><li>在督导下完成二十小时实习</li></ol>`,
  `<h2>我们提供什么</h2><p>入驻以后，您将获得预约与收款工具、每月一次的团体督导，以及持续的专业课程。第一次接待来访者之前，会有一位资深咨询师陪您做准备。</p><img src="${banner(4)}" alt="">`,
]

const LISTS: Record<string, () => api.OfficialListItem[]> = {
  [api.OfficialListType.teachers]: () =>
    TEACHERS.map((desc, index) => {
      const { id, nickname } = memberById(COUNSELLOR_IDS[index])!
      return { id: index + 1, title: nickname, desc, img: face(id), thumb: face(id) }
    }),
  [api.OfficialListType.stories]: () =>
    STORIES.map(([title, desc, paragraphs], index) => ({
      id: index + 1,
      title,
      desc,
      thumb: cover(index * 2 + 2),
      content: escaped(paragraphs.map(text => `<p>${text}</p>`).join('')),
      created_time: day(index),
    })),
  [api.OfficialListType.application]: () => APPLICATION.map((html, index) => ({ id: index + 1, content: escaped(html) })),
}
answer(api.officialList, fields => {
  const { count, data } = paged(LISTS[fields.type]?.() ?? [], fields)
  return { count, list: data }
})

answer(api.officialAbout, () => ({
  data: {
    tit4: '我们相信，照顾心灵是一门可以学会的手艺。',
    tit2: `Quarnivox从一间不到三十平方米的工作室开始。最初的学员里，有教师、护士、全职妈妈，也有刚刚退休的工程师。他们来的时候，大多想先帮助自己；离开的时候，许多人已经在帮助别人。

今天，我们在线上和线下开设催眠、心理咨询、家庭教育和情绪管理课程，并为通过考核的学员提供实习、督导与执业支持。

课程由一线从业者讲授。我们不承诺奇迹，只承诺把每一步讲清楚，并在您练习的时候陪在旁边。`,
  },
}))

const applications = state(() => [] as { member: number; name: string; mobile: string; info: string }[])

forMembers(api.officialMessage, ({ name, mobile, info }, member) => {
  if (!name.trim()) return refuse('请填写您的姓名')
  if (!/^\d{7,11}$/.test(mobile)) return refuse('请填写正确的联系方式')
  applications().push({ member: member.id, name, mobile, info })
})
