/** The provinces, which a number names by its first two digits. */
const PROVINCES =
  '11 12 13 14 15 21 22 23 31 32 33 34 35 36 37 41 42 43 44 45 46 50 51 52 53 54 61 62 63 64 65 71 81 82 91'.split(' ')
const WEIGHTS = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]
/** The check character for each remainder (ISO 7064 MOD 11-2). */
const CHECK_CHARACTERS = '10X98765432'

function isDate(digits: string) {
  const [year, month, day] = [digits.slice(0, 4), digits.slice(4, 6), digits.slice(6)].map(Number) as [number, number, number]
  const date = new Date(Date.UTC(2000, month - 1, day))
  date.setUTCFullYear(year, month - 1, day)
  return date.getUTCFullYear() === year && date.getUTCMonth() === month - 1 && date.getUTCDate() === day
}

/** What is wrong with an identity card's number, if anything. The older ones of 15 digits have no check character. */
export function faultOf(number: string) {
  if (!/^(\d{15}|\d{17}[\dXx])$/.test(number)) return '你输入的身份证长度或格式错误'
  if (!PROVINCES.includes(number.slice(0, 2))) return '你的身份证地区非法'
  if (number.length === 15) return undefined
  if (!isDate(number.slice(6, 14))) return '身份证上的出生日期非法'
  const sum = WEIGHTS.reduce((total, weight, index) => total + weight * Number(number[index]), 0)
  return CHECK_CHARACTERS[sum % 11] === number[17]!.toUpperCase() ? undefined : '你输入的身份证号非法'
}
