/** For a transition's `before-leave`: what fades out takes no input. */
export const retire = (element: Element) => element.setAttribute('inert', '')
