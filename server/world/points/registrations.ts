import type { Registration } from '@/features/home/banners/api'
import { sendNotice } from '../chat/notices'
import { nobody, type OrderKind, paidOrdersOf } from '../orders/orders'

/** For an activity behind a banner. The paid order is the registration: the teacher calls the number that it holds. */
export const registration: OrderKind<Registration> = {
  obstacle: ({ detail }, { id }) => whyNotRegister(id, detail),
  paid({ title, detail }, { id }) {
    const text = `${detail.my_name}已成功${title}，24小时内会有专业老师联系到您，请注意查看手机。`
    sendNotice(id, { title: '报名成功', text })
  },
  concerns: nobody,
}

const registrationsFor = (activityId: Registration['active_id']) =>
  paidOrdersOf(registration).filter(({ detail }) => detail.active_id === activityId)
export const registeredFor = (activityId: string) => registrationsFor(activityId).length

/** One member may register their family, too. */
export const whyNotRegister = (by: number, { active_id, my_name, my_mobile }: Registration): string | undefined =>
  registrationsFor(active_id).some(
    ({ member, detail }) => member === by && detail.my_name === my_name && detail.my_mobile === my_mobile,
  )
    ? `${my_name}已报名该活动`
    : undefined
