export const svg = (width: number, height: number, body: string, view = `0 0 ${width} ${height}`) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${view}" font-family="system-ui,'PingFang SC','Noto Sans CJK SC',sans-serif">${body}</svg>`

export const shape = (d: string, fill: string, opacity = 1) => `<path d="${d}" fill="${fill}" opacity="${opacity}"/>`

export const stroke = (d: string, colour: string, width: number, opacity = 1) =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" opacity="${opacity}"/>`

export const oval = (x: number, y: number, rx: number, ry: number, fill: string, opacity = 1) =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}" opacity="${opacity}"/>`

export const disc = (x: number, y: number, r: number, fill: string, opacity = 1) => oval(x, y, r, r, fill, opacity)

export const box = (x: number, y: number, width: number, height: number, fill: string, radius = 0, opacity = 1) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}" opacity="${opacity}"/>`

export const placed = (x: number, y: number, body: string, scale = 1, turn = 0) =>
  `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})">${body}</g>`

export const gradient = (id: string, top: string, bottom: string, from: number, to: number) =>
  `<linearGradient id="${id}" gradientUnits="userSpaceOnUse" x2="0" y1="${from}" y2="${to}"><stop stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/></linearGradient>`

export const times = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => draw(index)).join('')

const escaped = (text: string) => text.replace(/\p{C}/gu, '').replace(/[<>&"']/g, mark => `&#${mark.charCodeAt(0)};`)

interface Lettering {
  size: number
  fill: string
  /** Longer words get smaller to fit it. */
  width: number
  bold?: boolean
  centred?: boolean
}

export function words(x: number, y: number, text: string, { size, fill, width, bold, centred }: Lettering) {
  const ems = [...text].reduce((sum, letter) => sum + (letter > '~' ? 1 : 0.6), 0)
  return `<text x="${x}" y="${y}" font-size="${Math.min(size, Math.floor(width / ems))}" fill="${fill}" font-weight="${bold ? 700 : 400}" text-anchor="${centred ? 'middle' : 'start'}">${escaped(text)}</text>`
}
