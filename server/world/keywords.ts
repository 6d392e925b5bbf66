/** Whether one of the words searched for stands in one of the texts. Without words everything is found. */
export function mentions(keywords: string, ...texts: string[]) {
  const words = keywords.toLowerCase().match(/[\p{L}\p{N}]+/gu)
  if (!words) return !keywords.trim()
  return words.some(word => texts.some(text => text.toLowerCase().includes(word)))
}
