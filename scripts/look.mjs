// Looks at screens in headless Chromium, at phone size. Pictures land in scratch/.
//   npm run look -- '/pages/min/my/enshrine-new?tabIndex=1' [more routes] [--as 13800000001]
//   npm run look -- scratch/walk.ts        whose default export gets the site of test/browser.ts
import { resolve } from 'node:path'
import { parseArgs } from 'node:util'
import { runnerImport } from 'vite'

const { values, positionals } = parseArgs({ allowPositionals: true, options: { as: { type: 'string' } } })
const load = async file => (await runnerImport(resolve(file))).module
const site = await (await load('test/browser.ts')).startSite()
try {
  for (const target of positionals) {
    if (target.endsWith('.ts')) await (await load(target)).default(site)
    else await (await site.open(target, values)).picture(target.slice(1, 80).replace(/\W+/g, '-'))
  }
} finally {
  site.faults.forEach(fault => console.error(`FAULT ${fault}`))
  await site.close()
}
