import vue from '@vitejs/plugin-vue'
import Icons from 'unplugin-icons/vite'
import { defineConfig } from 'vitest/config'
import type { VitestPluginContext } from 'vitest/node'
import { groups } from './scripts/chunks.ts'
import { localServer } from './server/plugin.ts'

/** 750rpx are the screen's width; the root font size is 100rpx (see ui/base.css). */
const rpx = {
  postcssPlugin: 'rpx',
  Declaration(declaration: { value: string }) {
    if (!declaration.value.includes('rpx')) return
    declaration.value = declaration.value.replace(/([\d.]+)rpx\b/g, (_, n) => `${+(n / 100).toFixed(4)}rem`)
  },
}

const root = import.meta.dirname
/** The app, and the pages beside it. */
const documents = ['index.html', ...['kb', 'mo', 'pc'].map(name => `hybrid/html/live_broadcast/${name}_html/index.html`)]

/** Test runs keep what they transformed, except where the result depends on other files too. */
const freshWhereNeeded = {
  name: 'fresh-where-needed',
  configureVitest({ experimental_defineCacheKeyGenerator: define }: VitestPluginContext) {
    define(({ sourceCode }) => (/import\.meta\.glob|defineProps<(?!\{)/.test(sourceCode) ? false : undefined))
  },
}

const inBrowser = {
  setupFiles: 'test/journeys/setup.ts',
  isolate: false,
  // No limit in seconds judges the app: the slowest laptop may need them all.
  testTimeout: 240_000,
  hookTimeout: 240_000,
  // A browser on a crowded machine may miss a moment. Vitest names what passed at the second try only.
  retry: 1,
  expect: { poll: { timeout: 60_000 } },
}

export default defineConfig({
  resolve: {
    alias: {
      '@': `${root}/src`,
      '@server': `${root}/server`,
      '@test': `${root}/test`,
      // For browsers the package names a file that is no ES module.
      svga: `${root}/node_modules/svga/dist/index.esm.min.js`,
    },
  },
  plugins: [
    vue({
      features: { optionsAPI: false },
      template: { transformAssetUrls: false, compilerOptions: { isCustomElement: tag => tag === 'wx-open-launch-app' } },
    }),
    Icons({ compiler: 'vue3', scale: 1, defaultClass: 'icon' }),
    localServer(),
    freshWhereNeeded,
  ],
  css: { postcss: { plugins: [rpx] } },
  // A package that is discovered late reloads the page. One that is no ES module must be named in `include`.
  optimizeDeps: { noDiscovery: true, include: ['mpegts.js'] },
  build: {
    // The oldest browsers that the app runs in. Lint keeps out what they lack (scripts/browsers.js).
    target: ['chrome111', 'firefox115', 'safari16.4'],
    modulePreload: { polyfill: false },
    license: { fileName: 'licences.md' },
    rolldownOptions: { input: documents, output: { codeSplitting: { groups } } },
  },
  test: {
    projects: [
      {
        extends: true,
        test: {
          name: 'pages',
          environment: 'happy-dom',
          isolate: false,
          include: ['{src,server,test}/**/*.test.ts'],
          setupFiles: 'test/setup.ts',
          env: { TZ: 'Asia/Shanghai' },
          testTimeout: 60_000,
        },
      },
      {
        extends: true,
        test: {
          ...inBrowser,
          name: 'journeys',
          include: ['test/journeys/*.journey.ts'],
        },
      },
      { extends: true, test: { ...inBrowser, name: 'figures', include: ['test/journeys/*.figures.ts'] } },
    ],
    maxWorkers: 4,
    experimental: { fsModuleCache: true },
    // In a browser the app shows these as a toast (main.ts).
    onUnhandledError: error => (error.name === 'PlatformError' ? false : undefined),
  },
})
