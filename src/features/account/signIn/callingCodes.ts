import { reactive } from 'vue'
import { listOf } from '@/core/answers'
import type { Check } from '@/core/checks'
import { MAINLAND } from '@/core/text'
import { launch } from '@/platform/launch'
import { usePage } from '@/platform/pages'
import { type CallingCode, phoneCodes } from './api'

/** The calling codes on offer and the chosen one, which starts as the first each time the page shows, or only `once`. */
export function useCallingCodes({ once = false } = {}) {
  const codes = reactive({ all: [] as CallingCode[], chosen: MAINLAND, again })
  // Reading the SMS in another app must not take the choice away.
  let readingElsewhere = false
  launch.on('back', () => (readingElsewhere = true))

  async function again() {
    codes.all = listOf((await phoneCodes()).response_data)
    codes.chosen = String(codes.all[0]?.phonecode ?? codes.chosen)
  }

  usePage().onShow(async () => {
    const keepChoice = once || readingElsewhere
    readingElsewhere = false
    if (!keepChoice || !codes.all.length) await again()
  })
  return codes
}

export const mobileAndCodeChecks = ({ mobile, code }: { mobile: string; code: string }, phonecode = MAINLAND): Check[] => [
  [mobile, '手机号不能为空'],
  [(phonecode === MAINLAND ? /^1[3-9]\d{9}$/ : /^\d{6,}$/).test(mobile), '手机号输入错误'],
  [code, '验证码不能为空'],
]
