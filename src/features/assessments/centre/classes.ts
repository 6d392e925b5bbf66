import { listOf } from '@/core/answers'
import { useLoading } from '@/core/loading'
import type { Board } from '@/features/kit/sharing/poster'
import { usePage } from '@/platform/pages'
import { settings } from '@/platform/settings'
import { classList } from './api'

/** The classes of tests, and the words under which they are shared. */
export function useClasses() {
  const classes = useLoading(classList, ({ response_data, txt1, txt2 }) => {
    const all = listOf(response_data)
    return all.length ? { all, words: { title: txt1, label: txt2 } } : undefined
  })
  usePage().onLoad(classes.again)
  return classes
}

export const centrePoster = (link: string): Board => ({
  width: '560rpx',
  height: '896rpx',
  borderRadius: '20rpx',
  views: [
    { type: 'image', src: settings.testPoster, css: { width: '100%', height: '100%' } },
    {
      type: 'qrcode',
      text: link,
      css: { left: '281rpx', top: '736rpx', width: '100rpx', height: '100rpx', transform: 'translate(-50%,0)' },
    },
  ],
})
