import { type Board, inRpx, type NodeStyle } from '@/features/kit/sharing/poster'
import { LOGO } from '@/features/kit/sharing/share'

const centred = (css: NodeStyle) => inRpx({ left: '50%', transform: 'translate(-50%,0)', ...css })
const line = (top: number, fontSize: number) =>
  centred({ top, fontSize, width: 500, height: fontSize * 1.4, fontWeight: 'bold', textAlign: 'center' })

/** The poster through which one joins a group. */
export const groupPoster = (group: { avatar?: string; name?: string }, joinLink: string): Board => ({
  width: '600rpx',
  height: '860rpx',
  background: '#fff',
  borderRadius: '20rpx',
  views: [
    {
      type: 'image',
      src: group.avatar || LOGO,
      css: centred({ top: 68, width: 120, height: 120, borderRadius: 10, mode: 'aspectFill' }),
    },
    { type: 'text', text: group.name ?? '暂无', css: line(228, 30) },
    { type: 'qrcode', text: joinLink, css: centred({ top: 353, width: 349, height: 349, borderRadius: 10 }) },
    { type: 'text', text: '用Quarnivox“扫一扫”加入群聊', css: line(780, 26) },
  ],
})
