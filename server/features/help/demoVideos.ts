import { demoVideos } from '@/features/help/support/api'
import { answer, paged } from '@server/frame'
import { examples } from '@server/routeList'
import { cover, video } from '@server/samples/addresses'

const VIDEOS = [
  '初次会谈：建立信任',
  '腹式呼吸引导',
  '渐进式肌肉放松',
  '敏感度测试示范',
  '凝视法导入',
  '下楼梯深化技术',
  '安全岛意象练习',
  '身体扫描带领',
  '正向暗示的措辞',
  '倾听与共情回应',
  '开放式提问示范',
  '空椅子技术',
  '唤醒与收尾',
  '会谈记录怎么写',
].map((title, index) => ({ title, thumb: cover(index), video: video(index) }))

answer(demoVideos, paging => ({ response_data: { list: paged(VIDEOS, paging).data } }))

examples({ '/pages/min/audio/video_playback': { query: { open_src: video(1) } } })
