/**
 * Runs in the browser. Gives the texts of the top page for which it has no room: cut off, run out of the window or of
 * their control, lying on each other, or broken within a word. What ends in dots has been cut on purpose, but for the
 * words of a control and for a figure with its unit, which say nothing or something else then.
 */
export function cramped() {
  const SLACK = 3
  const FIGURE = /^\D{0,3}\d[\d.,:]*\D{0,3}$/
  /** In letters: what a control says. A longer text is the title of a record. */
  const LABEL = 6
  const page = document.querySelector('.page.top')!
  const faults = new Set<string>()
  const lines: { text: string; element: Element; layer: Element; box: Record<'left' | 'right' | 'top' | 'bottom', number> }[] = []

  /** What is to be seen of a line, and whether an ancestor cuts it otherwise than by dots. */
  function shownOf(element: Element, { left, right, top, bottom }: DOMRect) {
    const box = { left, right, top, bottom, isCut: false }
    for (let holder: Element | null = element; holder && holder !== page; holder = holder.parentElement) {
      const { overflowX, overflowY, textOverflow, webkitLineClamp } = getComputedStyle(holder)
      const edge = holder.getBoundingClientRect()
      const hasDots = textOverflow === 'ellipsis' || webkitLineClamp !== 'none'
      const cuts = (overflow: string) => !hasDots && !['visible', 'auto', 'scroll'].includes(overflow)
      if (overflowX !== 'visible') {
        box.isCut ||= cuts(overflowX) && (box.left < edge.left - SLACK || box.right > edge.right + SLACK)
        box.left = Math.max(box.left, edge.left)
        box.right = Math.min(box.right, edge.right)
      }
      if (overflowY !== 'visible') {
        box.isCut ||= cuts(overflowY) && (box.top < edge.top - SLACK || box.bottom > edge.bottom + SLACK)
        box.top = Math.max(box.top, edge.top)
        box.bottom = Math.min(box.bottom, edge.bottom)
      }
      // Moved out of sight, as the next picture of a row is.
      if (box.right - box.left < 2 || box.bottom - box.top < 2) return undefined
    }
    box.isCut ||= box.left < -SLACK || box.right > innerWidth + SLACK
    return box
  }

  /** Whether dots stand for a part of the text. */
  function endsInDots(element: Element, { right, bottom }: DOMRect) {
    const holder = element.closest('.one-line, .two-lines, .three-lines') ?? element
    const { textOverflow, webkitLineClamp } = getComputedStyle(holder)
    const edge = holder.getBoundingClientRect()
    return (
      (textOverflow === 'ellipsis' && right > edge.right + SLACK) || (webkitLineClamp !== 'none' && bottom > edge.bottom + SLACK)
    )
  }

  const texts = document.createTreeWalker(page, NodeFilter.SHOW_TEXT)
  while (texts.nextNode()) {
    const node = texts.currentNode as Text
    const element = node.parentElement!
    const text = node.data.trim().slice(0, 20)
    const isThere = element.checkVisibility({ opacityProperty: true, visibilityProperty: true })
    // What runs through a ticker comes in at its edge.
    const isMoving = element.getAnimations().length > 0
    if (!text || !isThere || isMoving || element.closest('video, svg, select, [aria-hidden=true], [inert]')) continue
    const range = document.createRange()
    range.selectNodeContents(node)
    const control = element.closest('button, a, .tag, .badge, .choice')
    const isLabel = text.length <= LABEL && control?.textContent?.trim() === node.data.trim()
    if ((isLabel || FIGURE.test(text)) && endsInDots(element, range.getBoundingClientRect())) faults.add(`"${text}" ends in dots`)
    const edge = control?.getBoundingClientRect()
    for (const line of range.getClientRects()) {
      const box = shownOf(element, line)
      if (!box) continue
      if (box.isCut) faults.add(`"${text}" is cut`)
      if (edge && (box.top < edge.top - SLACK || box.bottom > edge.bottom + SLACK || box.right > edge.right + SLACK))
        faults.add(`"${text}" is larger than its control`)
      let layer = element
      while (layer !== page && !['fixed', 'sticky', 'absolute'].includes(getComputedStyle(layer).position))
        layer = layer.parentElement!
      lines.push({ text, element, layer, box })
    }
    for (const word of node.data.matchAll(/(?<![\w@.])[a-z]{2,12}(?![\w@.])/gi)) {
      range.setStart(node, word.index)
      range.setEnd(node, word.index + word[0].length)
      if (new Set([...range.getClientRects()].map(({ top }) => Math.round(top))).size > 1) faults.add(`"${word[0]}" is broken`)
    }
  }
  lines.sort((a, b) => a.box.top - b.box.top)
  for (const [index, one] of lines.entries())
    for (const other of lines.slice(index + 1)) {
      const shared = one.box.bottom - other.box.top
      if (shared <= 0) break
      const across = Math.min(one.box.right, other.box.right) - Math.max(one.box.left, other.box.left)
      if (one.layer === other.layer && one.element !== other.element && shared > 5 && across > SLACK)
        faults.add(`"${one.text}" and "${other.text}" lie on each other`)
    }
  return [...faults]
}
