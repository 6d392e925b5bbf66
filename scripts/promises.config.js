// The rules that need types: they find a forgotten `await`, and what older browsers lack. They run apart from the others, on
// one program for all files.
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import typescript from 'typescript'
import ts from 'typescript-eslint'
import browsers from './browsers.js'

const root = resolve(import.meta.dirname, '..')
const blank = text => text.replace(/[^\n]/g, ' ')

/** A component's scripts where they stand, with blanks in place of all else. */
function scriptsOf(component) {
  let text = ''
  for (const { 1: tag, 2: script, index } of component.matchAll(/^(<script(?:"[^"]*"|[^>"])*>)(.*?)^<\/script>/gms))
    text += blank(component.slice(text.length, index) + tag) + script
  return text + blank(component.slice(text.length))
}

const component = { extension: '.vue', isMixedContent: true, scriptKind: typescript.ScriptKind.Deferred }
const { config } = typescript.readConfigFile(`${root}/tsconfig.json`, typescript.sys.readFile)
const { options, fileNames } = typescript.parseJsonConfigFileContent(
  { ...config, include: ['src'], exclude: ['**/*.test.ts'] },
  typescript.sys,
  root,
  { allowNonTsExtensions: true },
  undefined,
  undefined,
  [component],
)
const host = typescript.createCompilerHost(options, true)
const { getSourceFile } = host
host.getSourceFile = (file, target, ...rest) =>
  file.endsWith('.vue')
    ? typescript.createSourceFile(file, scriptsOf(readFileSync(file, 'utf8')), target, true, typescript.ScriptKind.TS)
    : getSourceFile(file, target, ...rest)

const parserOptions = { programs: [typescript.createProgram(fileNames, options, host)] }
const { parser } = ts
const componentParser = { ...parser, parseForESLint: (text, o) => parser.parseForESLint(scriptsOf(text), o) }

export default ts.config(
  { ignores: ['**/*.test.ts'] },
  { files: ['src/**/*.ts'], languageOptions: { parser, parserOptions } },
  { files: ['src/**/*.vue'], languageOptions: { parser: componentParser, parserOptions } },
  {
    files: ['src/**/*.{ts,vue}'],
    plugins: { '@typescript-eslint': ts.plugin, app: { rules: { browsers } } },
    linterOptions: { reportUnusedDisableDirectives: false },
    rules: {
      'app/browsers': 'error',
      '@typescript-eslint/no-floating-promises': 'error',
      // Where a function is handed over, nobody needs to wait: the app itself tells of a promise that fails there.
      '@typescript-eslint/no-misused-promises': ['error', { checksVoidReturn: false }],
    },
  },
)
