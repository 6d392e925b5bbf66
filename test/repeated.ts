/**
 * Whoever hasn't heard an answer asks again. So the first request that an endpoint grants is made a second time, and its effects
 * are undone. An endpoint that refuses it is reported: it must bear the repeat, or say `once: 'untilHeard'`.
 */
import { Refusal, type Step, watching } from '@server/frame'
import { everything } from '@server/world/state'

const REMEMBERED = 'the app remembers a withdrawal without an answer, and asks before the next'
/** Endpoints with this reason can't say `untilHeard`: they also switch things, and may get the same call with a new meaning. */
const GONE = 'what was to be deleted is gone, as its list shows'
/** With these words a repeat is refused, and nobody is misled. */
const HEARD_OTHERWISE: Record<string, string> = {
  '订单已支付，请勿重复支付': 'the app looks the order up',
  门店余额不足: REMEMBERED,
  '您的收益余额不足！': REMEMBERED,
  转出金额不可大于可转出金额: REMEMBERED,
  课件不存在: GONE,
  没有找到你发布的这项内容: GONE,
  该时间段不存在: GONE,
  您已参与该课程的砍价: 'its code leads there',
}

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null
const isLine = (value: Record<string, unknown>) => typeof value.send === 'function'
const isWorkedOut = (of: object, name: string) => !!Object.getOwnPropertyDescriptor(of, name)?.get
const isTimer = (value: Record<string, unknown>) => typeof value.hasRef === 'function'

/** Remembers the world, and gives the function that restores it. Until it is called, nothing is sent to any phone. */
function remember() {
  const restore: (() => void)[] = []
  const seen = new Set<unknown>()
  const ahead: unknown[] = [...everything()]
  const follow = (values: Iterable<unknown>) => {
    for (const value of values) if (isRecord(value) && !seen.has(value)) ahead.push(value)
  }
  while (ahead.length) {
    const one = ahead.pop()
    if (!isRecord(one) || seen.has(one) || isTimer(one) || Object.isFrozen(one)) continue
    seen.add(one)
    if (one instanceof Map) {
      const entries = [...one]
      follow(one.keys())
      follow(one.values())
      restore.push(() => (one.clear(), entries.forEach(([key, value]) => one.set(key, value))))
    } else if (one instanceof Set) {
      const values = [...one]
      follow(values)
      restore.push(() => (one.clear(), values.forEach(value => one.add(value))))
    } else if (Array.isArray(one)) {
      const rows = [...(one as unknown[])]
      follow(rows)
      restore.push(() => one.splice(0, one.length, ...rows))
    } else {
      const fields = { ...one }
      follow(Object.values(fields))
      restore.push(() => {
        for (const name in one) if (!(name in fields)) delete one[name]
        for (const name in fields) if (one[name] !== fields[name] && !isWorkedOut(one, name)) one[name] = fields[name]
      })
      if (isLine(one)) one.send = () => {}
    }
  }
  return () => restore.forEach(run => run())
}

const asked = new Set<string>()

/** Repeats requests and reports the faults, until the function that it returns is called. */
export function watchRepeats(fault: (text: string) => void) {
  const earlier = watching.step
  watching.step = (step: Step) => {
    const seen = earlier?.(step)
    return result => {
      seen?.(result)
      const { path, once, member } = step
      const isGranted = !(result instanceof Refusal || result instanceof Promise || result instanceof Response)
      if (once === 'untilHeard' || asked.has(path) || !isGranted) return
      asked.add(path)
      const restore = remember()
      try {
        const again = step.run()
        if (again instanceof Refusal && !(again.text in HEARD_OTHERWISE))
          fault(`${path} by ${member?.id} grants a call, and refuses its repeat: ${again.text}`)
      } finally {
        restore()
      }
    }
  }
  return () => void (watching.step = earlier)
}
