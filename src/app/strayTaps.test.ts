import { expect, test } from 'vitest'
import { effectScope } from 'vue'
import { dropStrayTaps } from './strayTaps'

test.for<[string, MouseEventInit & { gone?: true }, number]>([
  ['comes in its place', { gone: true }, 0],
  ['stands beside one that stays', {}, 1],
  ['is somewhere else', { gone: true, clientX: 90 }, 1],
  ['is pressed with a key', { gone: true, detail: 0 }, 1],
])('a control that %s hears %o %i times', ([, { gone, ...place }, times]) => {
  const scope = effectScope()
  scope.run(dropStrayTaps)
  document.body.innerHTML = '<button>发送</button><button>收藏</button>'
  const [first, second] = document.querySelectorAll('button')
  let heard = 0
  second!.onclick = () => heard++
  const tap = (on: Element, how: MouseEventInit = {}) =>
    on.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1, clientX: 10, clientY: 10, ...how }))
  tap(first!)
  if (gone) first!.remove()
  tap(second!, place)
  expect(heard).toBe(times)
  scope.stop()
})
