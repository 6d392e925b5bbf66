import DOMPurify from 'dompurify'

const words = (text: string) => text.trim().split(/\s+/)

const RULES = {
  ALLOWED_TAGS: words(`a article audio b big blockquote br caption center code col colgroup dd del div dl dt em figcaption figure
    font h1 h2 h3 h4 h5 h6 hr i img ins li mark ol p pre s section small source span strike strong sub sup table tbody td tfoot
    th thead tr u ul video`),
  // No id, and of the classes only `PARTS`: markup must not borrow the app's own styles.
  ALLOWED_ATTR: words('align alt class color colspan href link poster rowspan src start style type'),
  ALLOW_DATA_ATTR: false,
  ALLOW_ARIA_ATTR: false,
  RETURN_DOM_FRAGMENT: true as const,
}

/** The parts that the article editor writes: a title, a text, a picture, a video. */
const PARTS = /^(title|info|ac_i_1|video_i)$/

/** An editor's link is a span that names its address. It opens what any other link would. */
function takeLink(span: Element) {
  const address = span.getAttribute('link') ?? ''
  span.removeAttribute('link')
  if (!span.matches('span') || !/^(https?:\/\/|\/(?!\/))/i.test(address)) return
  const link = document.createElement('a')
  link.setAttribute('href', address)
  link.append(...span.childNodes)
  span.replaceWith(link)
}

/** What colours and spaces text. Nothing that places, sizes or fetches. */
const HARMLESS_STYLE =
  /^(color|background-color|font-(size|weight|style)|line-height|letter-spacing|vertical-align|list-style-type|text-(align|indent|decoration.*)|(margin|padding).*|border(?!-image).*)$/

function tame(element: HTMLElement) {
  const { style } = element
  const kept = Array.from({ length: style.length }, (_, index) => style.item(index))
    .filter(name => HARMLESS_STYLE.test(name))
    .map(name => [name, style.getPropertyValue(name)] as const)
    .filter(([, value]) => !/(^|[\s(])-[\d.]|url\(|var\(|calc\(/i.test(value))
  const part = element.matches('div') && PARTS.exec(element.className)?.[0]
  element.removeAttribute('class')
  if (part) element.className = `part-${part}`
  element.removeAttribute('style')
  for (const [name, value] of kept) element.style.setProperty(name, value)

  if (element.matches('video, audio')) for (const flag of ['controls', 'playsinline']) element.setAttribute(flag, '')
  if (element.matches('img')) {
    element.setAttribute('loading', 'lazy')
    // Without words it is an ornament; else a screen reader would spell out its address.
    element.setAttribute('alt', element.getAttribute('alt') ?? '')
  }
}

/** Whether the cleaner cleans: in a DOM that it doesn't understand, it hands back what it was given. */
function cleanerWorks() {
  if (!DOMPurify.isSupported) return false
  const probe = DOMPurify.sanitize('<p>.</p><form></form><b onclick="0">.</b>', RULES)
  return !!probe?.querySelector('b') && !probe.querySelector('form, [onclick]')
}

/** Markup from outside as nodes that may be shown. Where it can't be cleaned, only its words. */
export function clean(html: string): Node {
  const nodes = cleanerWorks() && DOMPurify.sanitize(html, RULES)
  if (!nodes) return document.createTextNode(html.replace(/<[^>]*>/g, ''))
  nodes.querySelectorAll<HTMLElement>('*').forEach(tame)
  nodes.querySelectorAll('[link]').forEach(takeLink)
  return nodes
}
