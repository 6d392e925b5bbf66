/** A colour that is laid over the picture. The blend modes are those that a canvas and a style sheet share. */
export interface Wash {
  colour: string
  blend: 'soft-light' | 'overlay' | 'screen' | 'color'
  /** At the filter's full strength, from 0 to 1. */
  opacity: number
}

const wash = (colour: string, blend: Wash['blend'], opacity = 1): Wash => ({ colour, blend, opacity })

export const FILTERS = {
  白兰: wash('#dfe8ff', 'screen', 0.35),
  白皙: wash('#fff4f0', 'soft-light'),
  超脱: wash('#8a93a0', 'color', 0.9),
  纯真: wash('#fff3c9', 'soft-light'),
  粉嫩: wash('#ff9fc0', 'soft-light'),
  怀旧: wash('#a9804c', 'color'),
  蓝调: wash('#2f62d8', 'color', 0.9),
  浪漫: wash('#c772e8', 'soft-light'),
  标准: wash('#9c948c', 'overlay'),
  清凉: wash('#55c4ff', 'soft-light'),
  清新: wash('#8be8b4', 'soft-light'),
  日系: wash('#bfe3dd', 'screen', 0.45),
  唯美: wash('#ffc9e3', 'screen', 0.4),
  美白: wash('#ffffff', 'overlay', 0.6),
  香氛: wash('#b9a2ff', 'overlay', 0.7),
  樱红: wash('#ff5c7c', 'soft-light'),
  元气: wash('#ffa540', 'overlay', 0.6),
  云裳: wash('#b7c9f2', 'overlay', 0.8),
  自然: wash('#d9bf9c', 'soft-light', 0.8),
}

export type Filter = keyof typeof FILTERS
