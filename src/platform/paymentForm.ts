/**
 * Follows the form by which a payment provider takes the browser to its own page. The form comes from outside, so it never
 * enters this page: only its fields are sent, to an https address or to this site. False where it leads nowhere else.
 */
export function followPaymentForm(html: string, name: string) {
  const given = new DOMParser().parseFromString(html, 'text/html').querySelector(`form[name="${name}"]`)
  const address = given?.getAttribute('action')
  if (!address) return false
  // A link element takes any text as its address; where that is none, it has no origin.
  const { protocol, origin, href } = Object.assign(document.createElement('a'), { href: address })
  if (protocol !== 'https:' && origin !== location.origin) return false

  const form = document.createElement('form')
  form.action = href
  form.method = given?.getAttribute('method') ?? 'post'
  for (const field of given!.querySelectorAll('input[name]')) {
    const [name, value] = ['name', 'value'].map(key => field.getAttribute(key) ?? '')
    form.append(Object.assign(document.createElement('input'), { type: 'hidden', name, value }))
  }
  document.body.append(form)
  // A field may be called "submit".
  HTMLFormElement.prototype.submit.call(form)
  form.remove()
  return true
}
