import { hasOrdered, navigationClasses } from '@/features/counselling/consultingTab/api'
import { answer, forMembers, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { consultationsOf } from '@server/world/counselling/consultations'
import { SERVICE_CLASSES } from '@server/world/counselling/counsellors'

forMembers(hasOrdered, (_, member) =>
  consultationsOf(member).some(order => order.clientId === member.id && order.paidAt) ? undefined : refuse('暂无订单'),
)

answer(navigationClasses, () => ({
  response_data: {
    lists: [{ id: 0, title: '全部' }, ...SERVICE_CLASSES].map(({ id, title }) => ({ id, title, pid: 0, type: 2 })),
  },
}))

examples({ '/pages/home/MyConsultingRoom/MyConsultingRoom': { visitors: true } })
