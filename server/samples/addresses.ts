const worded = (title: string, text: string) => new URLSearchParams({ title, text }).toString()

export const face = (memberId: number) => `/sample/face/${memberId}.svg`
export const cover = (n: number) => `/sample/cover/${n}.svg`
export const banner = (n: number, title = '', text = '') => `/sample/banner/${n}.svg?${worded(title, text)}`
export const poster = (n: number, title = '', text = '') => `/sample/poster/${n}.svg?${worded(title, text)}`
/** A poster that is short enough for a popup. */
export const flyer = (n: number, title = '', text = '') => `/sample/flyer/${n}.svg?${worded(title, text)}`
/** `name` is that of a mingcute icon. */
export const icon = (name: string) => `/sample/icon/${name}.svg`
/** An icon that carries its title where it is shown without one. */
export const titledIcon = (name: string, title: string) => `${icon(name)}?${new URLSearchParams({ title })}`
export const certificate = (n: number) => `/sample/certificate/${n}.svg`
export const audio = (n: number) => `/sample/audio/${n}.wav`
/** The same sound, for where the name's ending decides what a file is taken for. */
export const mp3 = (n: number) => `/sample/audio/${n}.mp3`
export const video = (n: number) => `/sample/video/${n}.webm`
export const pdf = (n: number) => `/sample/document/${n}.pdf`

export const AUDIO_SECONDS = 96
