import { toast } from '@/platform/feedback'

export const tellingWhenLost = <T>(request: Promise<T>) =>
  request.catch((error: unknown) => {
    void toast('网络请求失败')
    throw error
  })
