/** The elements that play a track. */

function start(element: HTMLMediaElement, blocked?: () => void) {
  // Without a tap a browser may hold sound back: the next one lets it through.
  function awaitTap() {
    document.addEventListener('click', () => start(element), { once: true, capture: true })
    blocked?.()
  }
  if (element.srcObject) element.play().catch(({ name }: Error) => name === 'NotAllowedError' && awaitTap())
}

export function play(element: HTMLMediaElement, track: MediaStreamTrack | null, blocked?: () => void) {
  element.srcObject = track && new MediaStream([track])
  start(element, blocked)
}

/** It fills whichever view it is placed in. */
export function createPicture() {
  const picture = Object.assign(document.createElement('video'), { muted: true, playsInline: true })
  picture.style.cssText = 'width:100%;height:100%;object-fit:cover'
  return picture
}

export function place(picture: HTMLVideoElement, view: HTMLElement | null | undefined) {
  if (!view) return picture.remove()
  if (picture.parentElement !== view) view.append(picture)
  start(picture)
}
