/** For whoever can't wait: whom to call, and who is there. */
import { routeText } from '@/platform/routes'

export const call = (number: number) => `<a href="tel:${number}">${number}</a>`
/** A link, for texts, to the counsellors who are there now. */
export const WHO_IS_THERE = `<a href="${routeText('/pages/home/zixun/index', { open_name: '全部', open_type: 0, istype: 9 })}">即时倾诉</a>`
