import { agrees } from '@/platform/feedback'

/** Asked before a reading is finished, wherever its button stands. */
export const agreesToFinish = () => agrees('完成后，费用会付给咨询师，不能再退。确定完成这次解读吗？')
