import { same } from '@/platform/basics'
import { type ArticleBlock, BlockType } from './api'

/** An article in the form that the server stores, worked out from its blocks. */
export interface ArticleForm {
  title: string
  /** The first picture. */
  image: string
  /** The body as markup. */
  content: string
  /** The first text. */
  content2: string
  /** The last link. */
  contentLink: string
  link: string
  json: string
}

const SIGNS: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }
export const escaped = (text: unknown) => String(text ?? '').replace(/[&<>"]/g, sign => SIGNS[sign]!)

/** The markup of each kind of block. Older articles have the same, so it stays as it is to the last space. */
const FRAGMENTS: Record<string, (block: ArticleBlock) => string> = {
  [BlockType.title]: ({ title }) => `<div class="title">${escaped(title)}</div>`,
  [BlockType.text]: ({ content }) => `<div class="info">${escaped(content)}</div>`,
  [BlockType.picture]: ({ content }) =>
    `<div class="ac_i_1">\n${'\t'.repeat(6)}<img src="${escaped(content)}" class="image" />\n${'\t'.repeat(5)}</div>`,
  [BlockType.video]: ({ content }) => {
    const line = `\n${'\t'.repeat(6)}`
    const source = `<source src="${escaped(content)}">`
    return `<div class="video_i">${line}<video style="width: 100%" controls>${line}  ${source}${line}</video>\n${'\t'.repeat(5)}</div>`
  },
  [BlockType.link]: ({ content, link }) => `<span class="infoLink" link="${escaped(link)}">${escaped(content)}</span>`,
}

/** Whether a block holds something for a reader. Blocks of unknown kinds stay in the list, but never reach the body. */
export const isFilled = ({ type, title, content }: ArticleBlock) =>
  Object.hasOwn(FRAGMENTS, type) && !!(same(type, BlockType.title) ? title : content)

export function articleForm(blocks: readonly ArticleBlock[]): ArticleForm {
  const filled = blocks.filter(isFilled)
  const all = (type: number) => filled.filter(block => same(block.type, type))
  const link = all(BlockType.link).at(-1)
  return {
    title: all(BlockType.title)[0]?.title ?? '',
    image: all(BlockType.picture)[0]?.content ?? '',
    content: filled.map(block => FRAGMENTS[block.type]!(block)).join(''),
    content2: all(BlockType.text)[0]?.content ?? '',
    contentLink: link?.content ?? '',
    link: link?.link ?? '',
    json: JSON.stringify(blocks),
  }
}
