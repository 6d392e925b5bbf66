import { documentSet } from '@/features/help/documents/api'
import { answer } from '@server/frame'
import { examples } from '@server/routeList'
import { pdf, poster } from '@server/samples/addresses'
import { documentSets } from '@server/world/help/documents'

answer(documentSet, ({ type }) => ({ response_data: { lists: documentSets[Number(type)] ?? [] } }))

examples({
  '/pages/min/userDetail/userNotebook': { query: { type: 3 } },
  '/pages/min/userDetail/userNotebookDetail': { query: { open_type: 2 }, visitors: true },
  '/pages/min/userDetail/userNotebookDetail_somnara': { query: { open_type: 2 }, visitors: true },
  '/pages/min/userDetail/protocol': { query: { open_type: 14, title: '咨询师承诺书' } },
  '/pages/min/userDetail/userNote': { query: { info: '可抵扣一次线上咨询的部分费用，每笔订单限用一张。' } },
  '/pages/home/pdf': { query: { url: pdf(1), title: '课程讲义' } },
  '/pages/home/bannerDetail/index': { query: { url: poster(1, '好好睡觉', '七天睡前放松计划'), title: '七天睡前放松计划' } },
})
