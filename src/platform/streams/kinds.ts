/** By its path, whatever its query says. */
export const endsIn = (address: string, ending: string) => /^[^?#]*/.exec(address)![0].toLowerCase().endsWith(ending)

/** Safari does so by itself, and so do phones and newer browsers. */
export const playsHls = (picture: HTMLVideoElement) => !!picture.canPlayType('application/vnd.apple.mpegurl')
