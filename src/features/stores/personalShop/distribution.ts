import { succeeded } from '@/core/answers'
import { useLoading } from '@/core/loading'
import { same } from '@/platform/basics'
import { toast, withLoading } from '@/platform/feedback'
import { distribution, switchDistribution } from './api'

/** Whether the member distributes. `turn` gives true when the server has switched; 0 and 2 both mean off. */
export function useDistribution() {
  const on = useLoading(distribution, ({ data }) => same(data?.onoff, 1))

  async function turn(onoff: 0 | 1 | 2) {
    if (!succeeded(await withLoading('加载中', switchDistribution({ onoff })))) return false
    on.value = onoff === 1
    void toast({ 0: '取消开通成功', 1: '开通成功', 2: '关闭成功' }[onoff])
    return true
  }
  return { on, turn }
}
