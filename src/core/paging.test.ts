import { expect, test } from 'vitest'
import { noAnswer } from '@/platform/http'
import type { PageFields } from './endpoints'
import { usePaging, useTabbedPaging } from './paging'

function listOfNumbers(total: number, o: { counted?: boolean } = { counted: true }) {
  const server = { first: 0, total, offline: false, asked: [] as number[], hold: Promise.resolve() }
  const list = usePaging(async ({ page, limit }: PageFields) => {
    server.asked.push(page)
    const all = Array.from({ length: server.total }, (_, index) => server.first + index)
    await server.hold
    if (server.offline) throw noAnswer()
    return { code: 1, data: all.slice((page - 1) * limit, page * limit), count: o.counted ? all.length : undefined }
  })
  return { list, server }
}

test.for([
  [25, true, [1, 2, 3]],
  [20, true, [1, 2]],
  [20, false, [1, 2, 3]],
  [19, false, [1, 2, 3]],
  [0, true, [1]],
] as const)('%i rows (counted: %s) take the pages %j', async ([total, counted, pages]) => {
  const { list, server } = listOfNumbers(total, { counted })
  await list.again()
  for (let turn = 0; turn < 5; turn++) await Promise.all([list.more(), list.more()])
  expect([server.asked, list.rows.length, list.state, list.empty]).toEqual([pages, total, 'end', !total])
})

test('a failed page keeps the rows and is asked for again', async () => {
  const { list, server } = listOfNumbers(25)
  await list.again()
  server.offline = true
  await list.more()
  expect([list.rows.length, list.page, list.state]).toEqual([10, 1, 'failed'])
  server.offline = false
  await list.retry()
  expect([list.rows.length, server.asked]).toEqual([20, [1, 2, 2]])
})

test('coming back asks for the pages that were shown, and swaps them in together', async () => {
  const { list, server } = listOfNumbers(45)
  await list.again()
  await list.more()
  await list.more()
  const reloading = list.again()
  while (server.asked.length < 6) {
    expect(list.rows).toHaveLength(30)
    await Promise.resolve()
  }
  await reloading
  expect([server.asked.slice(3), list.rows.length, list.page]).toEqual([[1, 2, 3], 30, 3])
})

test('far down a long list, what is in view is read again and the first page; the others when they come into view', async () => {
  const { list, server } = listOfNumbers(500)
  await list.again()
  while (list.state === 'more') await list.more()
  let top = 300
  list.drawnBy((from, to) => from < top + 8 && to > top)
  server.asked = []
  // The first row has gone, so that each of the others stands one higher.
  server.first = 1
  server.total--
  await list.again()
  expect(server.asked).toEqual([1, 31])
  expect([list.rows.length, list.rows[0], list.rows[300], list.page]).toEqual([499, 1, 301, 50])

  top = 492
  list.moved()
  await expect.poll(() => list.state).toBe('end')
  expect(server.asked).toEqual([1, 31, 50])
  expect([list.rows.length, list.rows.at(-1)]).toEqual([499, 499])
  list.moved()
  expect(server.asked).toHaveLength(3)
})

test('the answer to an older question is dropped', async () => {
  const { list, server } = listOfNumbers(25)
  let release = () => {}
  server.hold = new Promise(done => (release = done))
  const older = list.again()
  Object.assign(server, { total: 3, hold: Promise.resolve() })
  await list.reset()
  release()
  await older
  expect(list.rows).toEqual([0, 1, 2])
})

test.for([
  ['drop', (all: number[]) => all.splice(3, 1)[0]!],
  ['add', (all: number[]) => all.unshift(-1) && all[0]!],
] as const)('after %s, loading on skips and repeats no row', async ([step, change]) => {
  const all = Array.from({ length: 25 }, (_, index) => index)
  const list = usePaging(async ({ page, limit }) => ({ code: 1, data: all.slice((page - 1) * limit, page * limit) }))
  await list.again()
  list[step](change(all))
  await list.more()
  await list.more()
  expect(list.rows).toEqual(all)
})

test('after all rows of the last page have gone, what follows them takes their place', async () => {
  const all = Array.from({ length: 25 }, (_, index) => index)
  const list = usePaging(async ({ page, limit }) => ({ code: 1, data: all.slice((page - 1) * limit, page * limit) }))
  list.drawnBy((from, to) => from < to)
  await list.again()
  await list.more()
  for (const row of all.splice(5, 10)) list.drop(row)
  while (list.state === 'more') await list.more()
  expect(list.rows).toEqual(all)
})

test('a list without a total that has grown since its end was reached still has its oldest row', async () => {
  const { list, server } = listOfNumbers(20, { counted: false })
  // Only the last rows are in view.
  list.drawnBy((from, to) => from < 20 && to > 15)
  async function readToEnd() {
    await list.again()
    while (list.state === 'more') await list.more()
  }
  await readToEnd()
  Object.assign(server, { first: -1, total: 21 })
  await readToEnd()
  expect([list.rows.length, list.rows.at(-1)]).toEqual([21, 19])
})

test('a row that goes while the list is read again leaves no empty page, which would hide the row that comes there', async () => {
  const { list, server } = listOfNumbers(11, { counted: false })
  list.drawnBy(from => from < 8)
  async function readToEnd() {
    while (list.state === 'more') await list.more()
  }
  await list.again()
  await readToEnd()
  Object.assign(server, { first: 1, total: 10 })
  const reading = list.again()
  list.drop(0)
  await reading
  await readToEnd()
  Object.assign(server, { first: 0, total: 11 })
  await list.again()
  await readToEnd()
  expect(list.rows.at(-1)).toBe(10)
})

test('a new first row takes none from the end that is in view', async () => {
  const { list, server } = listOfNumbers(30)
  await list.again()
  while (list.state === 'more') await list.more()
  list.drawnBy((_, to) => to > 25)
  Object.assign(server, { first: -1, total: 31 })
  list.add(-1)
  list.moved()
  await expect.poll(() => list.state).toBe('more')
  await list.more()
  expect([list.state, list.rows.length, list.rows.at(-1)]).toEqual(['end', 31, 29])
})

test('tabs open the first list that holds something, unless one was asked for', async () => {
  const ROWS = { all: [], done: [], open: [1] }
  const open = async (first?: number) => {
    const tabs = useTabbedPaging(
      (Object.keys(ROWS) as (keyof typeof ROWS)[]).map(name => ({ name })),
      async ({ name }) => ({ code: 1, data: ROWS[name] as number[] }),
      { first, whole: true },
    )
    await tabs.again()
    return tabs.current
  }
  expect([await open(), await open(0), await open(1)]).toEqual([2, 0, 1])
})
