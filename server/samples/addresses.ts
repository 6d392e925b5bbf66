import type { CoverKind } from './covers'

const worded = (title: string, text: string) => new URLSearchParams({ title, text }).toString()

export const face = (memberId: number) => `/sample/face/${memberId}.svg`
/** A landscape, as people photograph it; with `kind` an emoji that stands for it, or for what `title` is about. */
export const cover = (n: number, kind?: CoverKind, title?: string) =>
  `/sample/cover/${kind ? `${kind}/` : ''}${n}.svg${title ? `?${new URLSearchParams({ title })}` : ''}`
export const banner = (n: number, title = '', text = '') => `/sample/banner/${n}.svg?${worded(title, text)}`
/** The title keeps clear of a round picture in the middle. */
export const signboard = (n: number, title: string) => `/sample/signboard/${n}.svg?${worded(title, '')}`
export const slide = (n: number, title: string, text: string) => `/sample/slide/${n}.svg?${worded(title, text)}`
export const poster = (n: number, title = '', text = '') => `/sample/poster/${n}.svg?${worded(title, text)}`
/** A poster that is short enough for a popup. */
export const flyer = (n: number, title = '', text = '') => `/sample/flyer/${n}.svg?${worded(title, text)}`
/** A page that plays a live, as other sites have them. */
export const livePlayer = (n: number) => `/sample/player/${n}.html`
export const liveVideo = (n: number) => `/sample/live/${n}.webm`
/** `name` is that of a mingcute icon. */
export const icon = (name: string) => `/sample/icon/${name}.svg`
export const tarotCard = (n: number) => `/sample/tarot/${n}.svg`
export const ohCard = (n: number) => `/sample/oh/${n}.svg`
/** `title` is what it certifies. */
export const certificate = (n: number, title = '') => `/sample/certificate/${n}.svg?${new URLSearchParams({ title })}`
export const audio = (n: number) => `/sample/audio/${n}.wav`
/** The same sound, for where the name's ending decides what a file is taken for. */
export const mp3 = (n: number) => `/sample/audio/${n}.mp3`
export const video = (n: number) => `/sample/video/${n}.webm`
/** `name` is that of an emoji. */
export const giftPicture = (name: string) => `/sample/gift/${name}.svg`
export const goodsPicture = (name: string) => `/sample/goods/${name}.svg`
export const giftEffect = (name: string) => `/sample/effect/${name}.svga`
export const pdf = (n: number) => `/sample/document/${n}.pdf`

export const AUDIO_SECONDS = 96
