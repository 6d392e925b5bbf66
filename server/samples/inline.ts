import { encodeQR } from 'qr'

/** A drawing as an address of its own. */
export const inlinePicture = (drawing: string) => `data:image/svg+xml,${encodeURIComponent(drawing)}`

export const qrPicture = (text: string) => inlinePicture(encodeQR(text, 'svg'))
