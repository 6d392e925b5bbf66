import { reactive } from 'vue'
import { listOf } from '@/core/answers'
import { launch } from '@/platform/launch'
import { usePage } from '@/platform/pages'
import { type CallingCode, phoneCodes } from './api'

/** The calling codes on offer and the chosen one, which starts as the first each time the page shows. */
export function useCallingCodes() {
  const codes = reactive({ all: [] as CallingCode[], chosen: '86' })
  // Reading the SMS in another app must not take the choice away.
  let readingElsewhere = false
  launch.on('back', () => (readingElsewhere = true))

  usePage().onShow(async () => {
    const keepChoice = readingElsewhere
    readingElsewhere = false
    if (keepChoice && codes.all.length) return
    codes.all = listOf((await phoneCodes()).response_data)
    codes.chosen = String(codes.all[0]?.phonecode ?? codes.chosen)
  })
  return codes
}
