/** What the board's toolbar offers. */
import type { Tool } from '@/platform/whiteboard'

export const TOOLS: { tool: Tool; symbol: string; label: string }[][] = [
  [{ tool: 'mouse', symbol: '↖', label: '选择' }],
  [
    { tool: 'pen', symbol: '✎', label: '画笔' },
    { tool: 'highlighter', symbol: '▬', label: '荧光笔' },
  ],
  [
    { tool: 'line', symbol: '╱', label: '直线' },
    { tool: 'rect', symbol: '□', label: '矩形' },
    { tool: 'square', symbol: '■', label: '正方形' },
    { tool: 'ellipse', symbol: '○', label: '椭圆' },
    { tool: 'circle', symbol: '●', label: '圆' },
  ],
  [{ tool: 'eraser', symbol: '⌫', label: '橡皮' }],
  [{ tool: 'text', symbol: 'T', label: '文字' }],
]

export const COLOURS = {
  '#ff0000': '红色',
  '#ff7f00': '橙色',
  '#ffff00': '黄色',
  '#00ff00': '绿色',
  '#00ffff': '青色',
  '#0000ff': '蓝色',
  '#8b00ff': '紫色',
  '#000000': '黑色',
}

export const BACKGROUNDS = [
  ['白色', '#FFFFFF'],
  ['黄色', '#FFF8DC'],
  ['绿色', '#E0FFE0'],
  ['蓝色', '#E0E0FF'],
  ['黑色', '#000000'],
] as const
