/** The pages beside the app, each at an address of its own under hybrid/. They have neither its page stack nor its popups. */
import { type Component, createApp } from 'vue'
import './ui/base.css'

const pages: Record<string, () => Promise<{ default: Component }>> = {
  kb_html: () => import('./features/live/localPages/PusherPage.vue'),
  mo_html: () => import('./features/live/localPages/PlayerPage.vue'),
  pc_html: () => import('./features/live/localPages/TestPlayerPage.vue'),
}

const { default: page } = await pages[location.pathname.split('/').at(-2)!]!()
createApp(page).mount('#app')
