import { pointsGiftWaits, type PointsTask, pointsTasks } from '@/features/points/tasks/api'
import { forMembers, paged, refuse } from '@server/frame'
import { icon } from '@server/samples/addresses'
import { pointsGifts, tasksOf } from '@server/world/points/tasks'

forMembers(pointsTasks, (paging, member) =>
  paged(
    tasksOf(member).map((task): PointsTask => ({
      task_id: task.id,
      task_type: task.type,
      task_title: task.title,
      conent: task.times > 1 ? `每次得${task.points}个Davoder` : `完成后得${task.points}个Davoder`,
      icon: icon(task.icon),
      nums1: task.done,
      nums: task.times,
      targeturl: task.at,
    })),
    paging,
  ),
)

forMembers(pointsGiftWaits, (_, member) => (pointsGifts().has(member.id) ? {} : refuse('暂无可开启的宝箱')))
