/**
 * Runs in the browser. Gives the texts of the top page that are too pale for their ground or too small, and the controls
 * whose label lacks the text that they show. Letters on a gradient or a picture are a designer's to judge, and so are
 * large figures on a light ground.
 */
export function illegible() {
  const channels = (colour: string) => {
    const [red = 0, green = 0, blue = 0, alpha = 1] = colour.match(/[\d.]+/g)!.map(Number)
    return { shares: [red, green, blue].map(value => (colour.startsWith('color(') ? value : value / 255)), alpha }
  }
  const luminance = (colour: string) =>
    channels(colour)
      .shares.map(share => (share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4))
      .reduce((sum, share, index) => sum + share * [0.2126, 0.7152, 0.0722][index]!, 0)

  function groundOf(element: Element | null): number | undefined {
    if (!element) return undefined
    const { backgroundColor, backgroundImage } = getComputedStyle(element)
    if (backgroundImage !== 'none') return undefined
    return channels(backgroundColor).alpha > 0.5 ? luminance(backgroundColor) : groundOf(element.parentElement)
  }

  const words = (text: string | null) => (text ?? '').replace(/[^\p{L}]/gu, '')
  const faults = new Set<string>()
  for (const element of document.querySelectorAll<HTMLElement>('.page.top :not(video)')) {
    if (!element.checkVisibility() || element.closest(':disabled, [aria-disabled=true], [aria-hidden=true]')) continue
    const label = element.matches('button, a') && element.getAttribute('aria-label')
    if (label && !words(label).includes(words(element.innerText))) faults.add(`"${element.innerText}" is labelled "${label}"`)

    const own = [...element.childNodes].map(node => (node.nodeType === Node.TEXT_NODE ? node.textContent : '')).join('')
    if (!/[\p{L}\p{N}]/u.test(own)) continue
    const { color, fontSize, fontWeight } = getComputedStyle(element)
    const size = parseFloat(fontSize)
    const [ink, ground] = [luminance(color), groundOf(element)]
    if (size < 11.95) faults.add(`"${own.trim().slice(0, 20)}" is ${size}px high`)
    // Pale letters with a light ground behind them lie on a picture.
    if (ground === undefined || (ground > 0.75 && (size >= 20 || ink > 0.75))) continue
    const isLarge = size >= 24 || (size >= 18.66 && Number(fontWeight) >= 600)
    const contrast = (Math.max(ink, ground) + 0.05) / (Math.min(ink, ground) + 0.05)
    if (contrast < (isLarge ? 2.95 : 4.45)) faults.add(`"${own.trim().slice(0, 20)}" in ${color} has ${contrast.toFixed(1)}:1`)
  }
  return [...faults]
}
