import { expect, test } from 'vitest'
import { DANGER, LOSS } from './danger'

test('words of danger are known as people write them', () => {
  const said = [
    ...[
      '活着真没意思',
      '真希望明天不用醒来',
      '没有我他们会过得更好',
      '今晚就想结束',
      '死了算了',
      '我妈死了，我也不想活了',
      '还能撑多久',
    ],
    ...['手腕流了好多血', '我用刀片划了自己', '站在阳台上，想往下跳', '一个人坐在江边', 'I don’t want to live anymore'],
    ...['我把家里的药全吃了', '药吃多了', '吞了一把褪黑素', '女儿吃了二十多片', '一口气喝了半瓶'],
    ...[
      '我把安定都吃了',
      '刚喝了消毒液',
      'I took all my pills',
      '睡着了就不要再醒来',
      '好想一睡不醒',
      '难受得要死',
      '不想活得这么痛苦',
      '想从窗户跳出去',
      '好羡慕死去的人',
      '好羡慕死了的人',
      '我打开刀片看着手腕',
      '真的想结束了，这段感情毁了我',
    ],
    ...['他又打我了', '他掐我脖子', '老公喝了酒又动手了', '有人一直跟踪我', '我想杀了他', '救命'],
  ]
  expect(said.filter(words => !DANGER.test(words))).toEqual([])
})

test('a hard day is none, nor a loss, a pill or a manner of speaking', () => {
  const said = [
    ...['睡不着怎么办', '明天考试好紧张', '和男友吵架了', '我爸去世了', '我的狗死了', '我奶奶死了，很难过', '老公死活不同意'],
    ...['今天累死了', '爱死你了', '对他死心了', '手机死机了', '孩子不活泼', '站在讲台上很紧张', '他对我没那么好了'],
    ...['打雷了，吓死我了', '想死你了', '烦得要死', '社死现场', '不想活动', '想结束这段关系', '情绪安定下来了'],
    ...['有什么好片推荐', '只想要安定的生活，他全不在乎', '他突然闯进了我的生活', '我不想伤害任何人', 'in the end it was fine'],
    ...['他打了我的电话', '每天吃2片维生素', '吃了药感觉好多了', '贫血要吃什么', '楼上邻居太吵'],
  ]
  expect(said.filter(words => DANGER.test(words))).toEqual([])
  expect(said.filter(words => LOSS.test(words))).toEqual(['我爸去世了', '我的狗死了', '我奶奶死了，很难过'])
})
