import { cover } from '../../samples/addresses'
import { daysAgo, SEEDS_FROM } from '../state'
import type { LiveProduct } from './lives'

const FROM = SEEDS_FROM.live

/** One for each way of getting in; a class of the second group can't be watched yet. */
const seeds = (): Omit<LiveProduct, 'thumb'>[] => [
  {
    id: 1,
    anchorId: 3,
    title: '自我催眠入门直播课',
    price: 2900,
    introduction: '<p>四个晚上，学会一套可以自己做的放松练习。</p><p>不需要任何基础，准备一把舒服的椅子就好。</p>',
    running: true,
  },
  {
    id: 2,
    anchorId: 102,
    title: '失眠答疑专场',
    price: 1900,
    introduction: '<p>入睡困难、早醒、多梦：把你的问题带来，老师现场回答。</p>',
    running: true,
  },
  { id: 3, anchorId: 101, title: '第一次咨询，会聊些什么', price: 0, running: true },
  {
    id: FROM + 1,
    anchorId: 103,
    title: '好好说再见',
    price: 2900,
    running: true,
    offer: '您有一次免费观看名额，是否现在使用？',
  },
  {
    id: FROM + 2,
    anchorId: 104,
    title: '青春期沟通课',
    price: 3900,
    running: true,
    freeUntil: daysAgo(-2),
  },
  { id: FROM + 3, anchorId: 106, title: '职场减压小组', price: 4900, running: true, guests: [1] },

  { id: FROM + 4, anchorId: 107, title: '情绪急救营', price: 1900, running: false, at: daysAgo(-3) },
  {
    id: FROM + 5,
    anchorId: 3,
    title: '催眠师网络直播班',
    price: 39_900,
    running: false,
    retrains: true,
  },
]

export const seededProducts = () => seeds().map((one): LiveProduct => ({ ...one, thumb: cover(one.id, 'live', one.title) }))
