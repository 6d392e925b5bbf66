import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'

// Imports point down: app and pages → features → core and ui → platform.
const screens = ['app', 'pages', 'TUIKit', 'website', 'components']
const above = {
  platform: ['core', 'ui', 'features', ...screens],
  core: ['ui', 'features', ...screens],
  ui: ['features', ...screens],
  features: screens,
  pages: ['app', 'pages'],
}
const importRule = (room, higher) => ({
  files: [`src/${room}/**`],
  ignores: ['**/*.test.ts'],
  rules: {
    'no-restricted-imports': [
      'error',
      {
        patterns: [
          { group: higher.map(other => `@/${other}/**`), message: `${room} may not use that folder.` },
          { group: [room === 'features' ? '../*' : '../../*'], message: 'Name other folders with @/.' },
          { group: ['@server/*', '@test/*'], message: 'The app knows nothing of the local server.' },
        ],
      },
    ],
  },
})

const towardsComponents = {
  group: ['*.vue', '@/core/answers', '@/core/checks', '@/core/session', '@/platform/feedback', '@/platform/pages'],
  allowTypeImports: true,
  message: "It leads to a component, and beside the production build the server runs without Vue's compiler.",
}

const phone = ['window', 'fetch', 'localStorage', 'sessionStorage', 'navigator', 'location', 'history', 'WebSocket'].map(
  name => ({
    name,
    message: 'Reach the phone through platform/.',
  }),
)
const timers = ['setTimeout', 'setInterval'].map(name => ({ name, message: 'Use later and every of usePage(), or pause().' }))

export default ts.config(
  { ignores: ['dist', 'scratch', 'public'] },
  ...ts.configs.recommended,
  ...vue.configs['flat/essential'],
  {
    languageOptions: { parserOptions: { parser: ts.parser } },
    rules: {
      'vue/no-v-html': 'error',
      'vue/multi-word-component-names': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
    },
  },
  ...Object.entries(above).map(([room, higher]) => importRule(room, higher)),
  {
    files: ['server/**'],
    ignores: ['**/*.test.ts'],
    rules: {
      '@typescript-eslint/no-restricted-imports': ['error', { patterns: [towardsComponents] }],
    },
  },
  { files: ['src/{core,ui,app}/**'], ignores: ['**/*.test.ts'], rules: { 'no-restricted-globals': ['error', ...phone] } },
  {
    files: ['src/{features,pages,TUIKit,website,components}/**'],
    ignores: ['**/*.test.ts'],
    rules: { 'no-restricted-globals': ['error', ...phone, ...timers] },
  },
)
