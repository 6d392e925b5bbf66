import { agrees } from '@/platform/feedback'
import { usePage } from '@/platform/pages'
import { oneAtATime } from './taps'

/**
 * The back key asks before it takes away what somebody has written and not saved. `written` gives all of it as one text;
 * the function that comes back is told what has been saved.
 */
export function keepUnsaved(written: () => string) {
  const page = usePage()
  let saved = written()
  const leave = oneAtATime(
    async () => (await agrees({ text: '写下的内容还没有保存，离开后会丢失。', ok: '离开' })) && page.close(),
  )
  page.onBack(() => {
    if (written() === saved) return false
    void leave()
    return true
  })
  return (text = written()) => void (saved = text)
}
