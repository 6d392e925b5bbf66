import { countDownload } from '@/features/download/api'
import { answer } from '../frame'

answer(countDownload, () => {})
