/** Some apps speak to each other in plain messages. These fixed forms stay as they are on the wire, and are read as words. */

const VERDICTS: Record<string, string> = { 2: '咨询师已接单', 99: '咨询师暂时无法接单' }
const CALL_ENDS: Record<string, string> = { 100: '通话已中断', 105: '通话已拒绝', 106: '通话已结束', 107: '无应答' }

type Form = [form: RegExp, words: (code?: string) => string | undefined]

const CALL_FORMS: Form[] = [
  [/^roomId=\d+&userID=\d+&order_number=[^&\s]*&fromUserID=\d*&userType=\d*$/, () => '发起通话'],
  [/^cancel=1&is_now_call=(\d+)$/, code => CALL_ENDS[code!] ?? '通话已结束'],
]
const FORMS: Form[] = [
  [/^roomId=&userID=\d*&is_now_call=(\d+)&product_id=[^&\s]*&order_number=[^&\s]*$/, code => VERDICTS[code!]],
  ...CALL_FORMS,
]

export const isAboutCall = (text: string) => CALL_FORMS.some(([form]) => form.test(text))

/** What a person reads of a text message. */
export function wordsOf(text: unknown) {
  const sent = String(text ?? '')
  for (const [form, words] of FORMS) {
    const [whole, code] = form.exec(sent) ?? []
    if (whole) return words(code) ?? sent
  }
  return sent
}
