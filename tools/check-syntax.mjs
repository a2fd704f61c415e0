// Fails when a script in dist/ has syntax that the oldest browsers don't know, as one such word keeps them from opening
// anything, and when README names others.
import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { transformWithOxc } from 'vite'
import { projectFolder } from './install.mjs'
import { oldestBrowsers } from './oldest-browsers.mjs'

const folder = join(projectFolder, 'dist')
const write = async (code, target) =>
  (await transformWithOxc(code, 'script.js', { target, sourcemap: false })).code

const files = await readdir(folder, { recursive: true })
const scripts = files.filter(file => /\.m?js$/.test(file))
let failed = 0
for (const file of scripts) {
  const code = await readFile(join(folder, file), 'utf8')
  const [asItIs, forOldest] = [await write(code, 'esnext'), await write(code, oldestBrowsers)]
  if (asItIs === forOldest) continue
  failed++
  let at = 0
  while (asItIs[at] === forOldest[at]) at++
  console.log(`FAIL ${file}: ${asItIs.slice(Math.max(0, at - 20), at + 60)}`)
}
const readme = (await readFile(join(projectFolder, 'README.md'), 'utf8')).toLowerCase()
for (const browser of oldestBrowsers) {
  if (readme.includes(browser.replace(/(?=\d)/, ' '))) continue
  failed++
  console.log(`FAIL README.md doesn't name ${browser}.`)
}
console.log(
  `syntax: ${scripts.length} scripts, ${failed} faults, for ${oldestBrowsers.join(' and ')}`,
)
process.exit(failed || scripts.length === 0 ? 1 : 0)
