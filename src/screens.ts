import type { Component } from 'vue'
import type { Screens } from './platform/stack'

/** Every page by its address. A chunk of its own, which loads after the first page or with the first page that needs it. */
const files = import.meta.glob<{ default: Component }>([
  './{pages,TUIKit,website,components}/**/*.vue',
  '!./pages/index/index.vue',
])

export const screens: Screens = Object.fromEntries(Object.entries(files).map(([file, load]) => [file.slice(1, -4), load]))
