import { rest } from '@/core/endpoints'

export interface DemoVideo {
  title?: string
  thumb?: string
  video?: string
}

export const demoVideos = rest<{ page: number; num: number }, { response_data: { list: DemoVideo[] } }>(
  '/protocol/protocol/video_list',
)
