import { museList } from '@/features/kit/columns/api'
import { answer, paged } from '@server/frame'
import { audio, cover } from '@server/samples/addresses'

const MEDITATIONS = [
  '三分钟呼吸空间',
  '睡前身体扫描',
  '清晨，温柔地醒来',
  '安放焦虑',
  '听一场山间的雨',
  '午后小憩',
  '海边的安全岛',
  '给自己一个拥抱',
  '通勤路上的正念',
  '松开紧绷的肩颈',
  '考前静心',
  '和今天说晚安',
].map((muse_title, index) => ({ id: index + 1, muse_title, muse_img: cover(index + 1), muse_music: audio(index + 1) }))

answer(museList, fields => ({ code: 0, ...paged(MEDITATIONS, fields) }))
