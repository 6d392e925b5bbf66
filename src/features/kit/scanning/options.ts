import type { CodeFormat } from '@/platform/scanner'

/** What openers call the kinds of codes: by number in `fil`, by name in the result. There is no number 12. */
const KINDS: Partial<Record<string, [name: string, format: CodeFormat]>> = {
  0: ['QR_CODE', 'qr_code'],
  1: ['EAN_13', 'ean_13'],
  2: ['EAN_8', 'ean_8'],
  3: ['AZTEC', 'aztec'],
  4: ['DATA_MATRIX', 'data_matrix'],
  5: ['UPC_A', 'upc_a'],
  6: ['UPC_E', 'upc_e'],
  7: ['CODABAR', 'codabar'],
  8: ['CODE_39', 'code_39'],
  9: ['CODE_93', 'code_93'],
  10: ['CODE_128', 'code_128'],
  11: ['CODE_25', 'itf'],
  13: ['PDF_417', 'pdf417'],
  14: ['RSS_14', 'databar'],
  15: ['RSSEXPANDED', 'databar_expanded'],
}
export const nameOf = (format: CodeFormat) => Object.values(KINDS).find(kind => kind?.[1] === format)?.[0]

const formatsOf = (fil: string) => fil.split(',').flatMap(code => KINDS[code.trim()]?.[1] ?? [])

const EVENT = 'hs-scancode'
type ScanEvent = `${typeof EVENT}${string}`
/** The event's name comes from the address, which must not set off any other event of the app. */
const isScanEvent = (name = ''): name is ScanEvent => name.startsWith(EVENT)

/** What the scanner's opener has asked for. */
export function optionsOf({ evalName, msg, fil = '', flash, vibrate, sound }: Record<string, string | undefined>) {
  const formats = formatsOf(fil)
  return {
    event: isScanEvent(evalName) ? evalName : EVENT,
    prompt: msg ?? '扫码',
    formats: formats.length ? formats : formatsOf('0,1,2'),
    light: flash === 'true',
    vibrates: vibrate === undefined || vibrate === 'true',
    sounds: sound !== undefined && sound !== 'none',
  } as const
}
