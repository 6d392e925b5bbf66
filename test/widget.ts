import { type Component, h, reactive, ref } from 'vue'
import { showPart } from './app'

/** A widget with its model bound, props that the test can change, and a log of the named events. */
export async function place<Handle>(widget: unknown, given: object, events: string[] = [], slots?: Record<string, unknown>) {
  const props = reactive<Record<string, unknown>>({ ...given })
  const heard: unknown[][] = []
  const handle = ref<Handle>()
  const listeners: Record<string, (...args: unknown[]) => unknown> = Object.fromEntries(
    events.map(name => [`on${name[0]!.toUpperCase()}${name.slice(1)}`, (...args: unknown[]) => heard.push([name, ...args])]),
  )
  if ('modelValue' in given) listeners['onUpdate:modelValue'] = value => (props.modelValue = value)
  const app = await showPart(() => h(widget as Component, { ...props, ...listeners, ref: handle }, slots))
  const widgetText = () => app.text().replace(/^abc ?/, '')
  return { app, props, heard, handle: handle.value!, widgetText }
}
