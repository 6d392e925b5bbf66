import type { Numeric } from './endpoints'

/** A server may leave a text out, and send one that holds only digits as a number. */
type Text = Numeric | null | undefined
const textOf = (text: Text) => String(text ?? '')

/** Words around what a server may leave out: nothing where one of these is absent. */
export const known = (words: TemplateStringsArray, ...values: Text[]) =>
  values.every(textOf) ? String.raw({ raw: words }, ...values) : ''

/** The first `length` characters, and "..." unless the mode is 2. */
export function ellipsText(text: Text, length: number, mode?: number) {
  // An emoji is one letter, though a string counts it as two.
  const letters = [...textOf(text)]
  if (letters.length <= length) return textOf(text)
  return letters.slice(0, length).join('') + (mode === 2 ? '' : '...')
}

/** Adds the second name in brackets, where it is known and differs from the first. */
export const bothNames = (name: Text, second: Text) => textOf(name) + (second && second !== name ? `(${second})` : '')

/** A live room's number as people type it to find the room. */
export const roomDigits = (number: Text) => textOf(number).replace(/^LiveRoom/, '')

export const ellipsMoblie = (mobile: Text) => known`${textOf(mobile).slice(0, 3)}****${textOf(mobile).slice(-3)}`

const entities: Record<string, string> = { lt: '<', gt: '>', nbsp: ' ', amp: '&', quot: '"' }

/** Gives markup: it may be shown only through `RichText`. */
export const escape2Html = (text: Text) =>
  textOf(text).replace(/&(lt|gt|nbsp|amp|quot);/gi, (_, name: string) => entities[name.toLowerCase()]!)

export const escape2HtmlImg = (html: Text) =>
  textOf(html).replaceAll('<img', '<img style="width:100%;height:auto;display:block" ')

const courseKinds: Record<string, string> = {
  1: '大咖课程',
  2: '成长课程',
  3: '专业课程',
  4: '分享课',
  5: '精选课程',
  7: '推荐课程',
  8: '内训课程',
}
export const projectType = (code: Numeric | null | undefined) => courseKinds[Number(code)] ?? ''

const reviewStates: Record<string, string> = { 1: '已通过', 2: '未审核', 3: '未通过', 4: '待审核' }
export const projectStatus = (code: Numeric | null | undefined) => reviewStates[Number(code)] ?? '已删除'

export const MAINLAND = '86'
/** Whether a mobile number is complete: on the mainland it has eleven digits, the first a 1. */
export const isMobile = (text: string, callingCode = MAINLAND) =>
  (callingCode === MAINLAND ? /^1\d{10}$/ : /^\d{6,15}$/).test(text)
