/** Pictures of a document's pages, for whatever shows courseware. */
import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { PDFiumLibrary } from '@hyzyla/pdfium'
import { encode } from 'fast-png'
import { refuse } from '../frame'
import { fileAt, hasRoomFor, keepFile } from './files'

/** In pixels. A page may claim any size. */
const LONGEST_SIDE = 1600
const MOST_PAGES = 200

async function start() {
  // The library finds its program by itself only where there is no `window`, and page tests have one.
  const program = await readFile(createRequire(import.meta.url).resolve('@hyzyla/pdfium/pdfium.wasm'))
  return PDFiumLibrary.init({ wasmBinary: new Uint8Array(program).buffer })
}

/** The program is large, and few sessions need it. */
let library: Promise<PDFiumLibrary> | undefined

/** `address` is that of an uploaded PDF. Gives the pictures' addresses, or the refusal. */
export async function pagesOf(address: string) {
  const file = fileAt(address)
  if (!file) return refuse('文件不存在，请重新上传')
  const document = await (await (library ??= start())).loadDocument(new Uint8Array(file.bytes)).catch(() => undefined)
  if (!document) return refuse('只支持上传PDF类型文件')
  try {
    if (document.getPageCount() > MOST_PAGES) return refuse(`课件不能超过${MOST_PAGES}页`)
    const pictures: string[] = []
    for (const page of document.pages()) {
      const { originalWidth, originalHeight } = page.getOriginalSize()
      const scale = LONGEST_SIDE / Math.max(originalWidth, originalHeight)
      const { data, width, height } = await page.render({ scale, render: async ({ data }) => data })
      const picture = encode({ data, width, height, channels: 4 })
      if (!hasRoomFor(picture.length)) return refuse('存储空间不足')
      pictures.push(keepFile('page.png', picture.slice().buffer))
    }
    return pictures
  } finally {
    document.destroy()
  }
}
