import { succeeded } from '@/core/answers'
import { download } from '@/features/help/update/download'
import { Collectable, favouriteSwitch } from '@/features/kit/favourites/api'
import { openComplaint } from '@/features/kit/routes/openers'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import type { CourseDetail } from './api'

export const reportCourse = ({ id, member_id }: CourseDetail) => openComplaint('course', id, member_id)

export const downloadMaterials = ({ materials }: CourseDetail) => download(materials)

export async function switchFavourite(course: CourseDetail) {
  const collecting = !same(course.is_coll, 1)
  if (!succeeded(await withLoading('加载中', favouriteSwitch({ type: Collectable.course, id: course.id }, collecting)))) return
  course.is_coll = Number(collecting)
  void toast(collecting ? '收藏成功' : '取消成功')
}
