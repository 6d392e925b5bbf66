import { expect, test } from 'vitest'
import { Board } from './board'
import { type Change, changed, emptyBoard, isInk, pagesOf } from './contents'
import { Hand } from './hand'
import type { Tool } from './types'

/** The anchor's board, and another of the class that hears what it hands out. */
function twoBoards() {
  const kept: Change[] = []
  const board = new Board(emptyBoard(), change => kept.push(change))
  const other = new Board(emptyBoard(), () => {})
  board.on('change', data => other.receive(data))
  const hand = new Hand(board)
  let time = 0
  function draw(tool: Tool, ...points: [number, number][]) {
    board.tool = tool
    const [first, ...rest] = points.map(([x, y]) => ({ x, y, time: (time += 16) }))
    hand.down(first!)
    rest.forEach(point => hand.move(point))
    hand.up()
  }
  return { board, other, kept, draw, hand }
}

const inkOf = (board: Board) => board.page.items.filter(isInk)

test('each tool leaves its line, and the other board shows the same', () => {
  const { board, other, kept, draw } = twoBoards()
  for (const tool of ['pen', 'highlighter', 'line', 'rect', 'square', 'ellipse', 'circle'] as const)
    draw(tool, [100, 100], [300, 150], [500, 300])
  const [pen, highlighter, line, , square] = inkOf(board)
  expect([pen!.colour, highlighter!.colour, line!.points]).toEqual(['#ff0000', 'rgba(255, 0, 0, 0.5)', [100, 100, 500, 300]])
  expect(square!.points).toEqual([100, 100, 500, 100, 500, 500, 100, 500, 100, 100])
  expect(other.contents).toEqual(board.contents)
  expect(kept).toHaveLength(7)
})

test('an eraser takes only what it passes over, and one step brings it back', () => {
  const { board, other, draw } = twoBoards()
  draw('line', [100, 100], [900, 100])
  draw('rect', [100, 400], [900, 800])
  const before = board.page.items
  draw('eraser', [500, 0], [500, 300])
  const [left, right, frame] = inkOf(board)
  expect([Math.max(...left!.points) < 460, Math.min(right!.points[0]!) > 540, frame]).toEqual([true, true, before[1]])
  expect(other.contents).toEqual(board.contents)

  board.undo()
  expect([board.page.items, board.canRedo]).toEqual([before, true])
  board.redo()
  expect(inkOf(board)).toEqual([left, right, frame])
  board.clear()
  board.undo()
  expect(inkOf(board)).toEqual([left, right, frame])
})

test('what is chosen moves, grows from a corner, and can be removed', () => {
  const { board, draw, hand } = twoBoards()
  draw('line', [100, 100], [500, 400])
  draw('mouse', [300, 250], [400, 350])
  expect(inkOf(board)[0]!.points).toEqual([200, 200, 600, 500])
  draw('mouse', [605, 505], [1010, 808])
  const [x, y, farX, farY] = inkOf(board)[0]!.points
  expect([x! - 200 < 8, y! - 200 < 8, farX! > 950, farY! > 750]).toEqual([true, true, true, true])
  hand.removeSelected()
  expect(board.page.items).toEqual([])
})

test('pages come behind the one that shows; the last stays, as a new one', () => {
  const { board, other, draw } = twoBoards()
  draw('pen', [0, 0], [50, 50])
  board.addFile({ title: '睡眠', address: '/files/boards/1', count: 2 })
  expect([board.page.picture, board.file.title]).toEqual(['/files/boards/1/1', '睡眠'])
  board.addPage()
  expect(pagesOf(board.contents).map(({ picture }) => picture)).toEqual([
    undefined,
    '/files/boards/1/1',
    undefined,
    '/files/boards/1/2',
  ])
  for (let times = 0; times < 3; times++) board.deletePage()
  expect([board.contents.files.length, board.page.items.length]).toEqual([1, 1])
  board.paint('#000000')
  board.deletePage()
  expect([board.page.items, board.page.background]).toEqual([[], '#FFFFFF'])
  expect(other.contents).toEqual(board.contents)
})

test('a change that arrives twice is made once', () => {
  const { board, kept, draw } = twoBoards()
  draw('pen', [0, 0], [50, 50])
  board.addPage()
  board.addFile({ title: '', address: '/files/boards/1', count: 1 })
  draw('line', [0, 0], [50, 50])
  expect(kept.flatMap(change => [change, change]).reduce(changed, emptyBoard())).toEqual(board.contents)
})

test.for(['', '[]', '{"kind":"constructor"}', '{"kind":"draw","page":"first","drop":[],"put":[{"id":"1","points":["x"]}]}'])(
  'data that can not be read, such as %j, changes nothing and is told',
  data => {
    const { other } = twoBoards()
    const told: string[] = []
    other.on('fault', text => told.push(text))
    other.receive(data)
    expect([other.contents, told]).toEqual([emptyBoard(), ['实时数据格式错误']])
  },
)
