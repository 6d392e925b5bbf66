/**
 * Runs in the browser, and scrolls the top page. Gives its controls that can't be tapped in their middle because a bar or
 * something else lies over them, also once a key or the keyboard has brought them into view. What waits under a question
 * or a popup is left out.
 */
export function covered() {
  const CONTROLS = 'button, a[href], input, textarea, select'
  const nameOf = (element: Element) =>
    `${element.tagName.toLowerCase()} "${(element.getAttribute('aria-label') ?? element.textContent).trim().slice(0, 20)}"`

  function coverOf(control: Element, block: ScrollLogicalPosition) {
    control.scrollIntoView({ block, inline: block, behavior: 'instant' })
    const { left, top, width, height } = control.getBoundingClientRect()
    const hit = document.elementFromPoint(left + width / 2, top + height / 2)
    const reached = !hit || hit.contains(control) || control.contains(hit) || hit.closest('label')?.contains(control)
    // The cards of a fan lie over each other.
    const isBeside = hit?.closest(CONTROLS)?.parentElement === control.parentElement
    return reached || isBeside || hit.closest('.overlay, .popup') ? undefined : hit
  }

  const faults = new Set<string>()
  for (const control of document.querySelectorAll(`.page.top :is(${CONTROLS})`)) {
    const isThere = control.checkVisibility({ opacityProperty: true, visibilityProperty: true })
    if (!isThere || control.matches('[inert] *, :disabled') || getComputedStyle(control).pointerEvents === 'none') continue
    const cover = coverOf(control, 'nearest')
    // Whatever sticks to the upper edge may lie over it there: the page scrolls on.
    if (cover && (cover.closest('.dock') || coverOf(control, 'center')))
      faults.add(`${nameOf(control)} lies under ${nameOf(cover)}`)
  }
  return [...faults]
}
