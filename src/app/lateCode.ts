import { defineAsyncComponent } from 'vue'

const AGAIN_AFTER = 3000

/** Tries until the code has arrived: for code that the app can't do without, and that no page asks for again. */
export async function untilLoaded<T>(load: () => Promise<T>): Promise<T> {
  try {
    return await load()
  } catch (error) {
    console.warn('Code of the app did not arrive', error)
    await new Promise(done => setTimeout(done, AGAIN_AFTER))
    return untilLoaded(load)
  }
}

// The launch page has no tab bar: its icons load beside that page, not before it.
const tabBarCode = untilLoaded(() => import('./TabBar.vue'))
export const TabBar = defineAsyncComponent(() => tabBarCode)
