import { cancelSupervision, courseGroups, leaveCourseGroup, supervisionPlaces } from './api'

/** The two lists of the page: `istype` is also how the rows are drawn. */
const tabsOf = (...names: string[]) => names.map((name, status) => ({ name, status }))

export const COURSES = {
  istype: 8,
  title: '课程拼团',
  tabs: tabsOf('全部', '拼团中', '拼团成功', '拼团失败'),
  rows: courseGroups,
  cancel: leaveCourseGroup,
}
export const SUPERVISIONS = {
  istype: 12,
  title: '个案督导',
  tabs: tabsOf('全部', '已报课', '已学习', '已退款'),
  rows: supervisionPlaces,
  cancel: cancelSupervision,
}
