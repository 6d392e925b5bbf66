import { countDownload } from '@/features/help/update/api'
import { answer } from '@server/frame'

answer(countDownload, () => {})
