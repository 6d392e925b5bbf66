/** The package declares no types for its smaller build, which lacks subtitles, a choice of sound tracks and encryption. */
declare module 'hls.js/light' {
  export { default } from 'hls.js'
}
