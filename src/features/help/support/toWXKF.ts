import { toast } from '@/platform/feedback'
import { social } from '@/platform/social'

/** Opens the customer-service chat in WeChat. */
export async function toWXKF() {
  if (!(await social.customerService())) void toast('当前环境不支持', { icon: 'error' })
}
