/** The elements that play a track. */

/** Without a tap a browser may hold sound back: a picture then starts without it, and the next tap lets it through. */
function start(element: HTMLMediaElement, blocked?: () => void) {
  function awaitTap() {
    const silenced = element instanceof HTMLVideoElement && !element.muted
    function tapped() {
      if (silenced) element.muted = false
      start(element)
    }
    document.addEventListener('click', tapped, { once: true, capture: true })
    if (silenced) start(Object.assign(element, { muted: true }))
    blocked?.()
  }
  if (element.srcObject || element.src) element.play().catch(({ name }: Error) => name === 'NotAllowedError' && awaitTap())
}

export function play(element: HTMLMediaElement, track: MediaStreamTrack | null, blocked?: () => void) {
  element.srcObject = track && new MediaStream([track])
  start(element, blocked)
}

/** It fills whichever view it is placed in. */
export function createPicture(fit: 'cover' | 'contain' = 'cover') {
  const picture = Object.assign(document.createElement('video'), { muted: true, playsInline: true })
  picture.style.cssText = `width:100%;height:100%;object-fit:${fit}`
  return picture
}

export function place(picture: HTMLVideoElement, view: HTMLElement | null | undefined, blocked?: () => void) {
  if (!view) return picture.remove()
  if (picture.parentElement !== view) view.append(picture)
  start(picture, blocked)
}
