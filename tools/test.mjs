// npm test [-- FILTER…]      every test, or those whose path holds a filter
// npm run bench [-- FILTER…] the benchmarks
import { ensurePackages, run } from './install.mjs'
import { ensureTestFonts } from './test-fonts.mjs'

ensurePackages()
const { ensureChromium } = await import('./chromium.mjs')
ensureChromium()
ensureTestFonts()

const [mode, ...rest] = process.argv.slice(2)
const bench = mode === '--bench'
const filters = bench || mode === undefined ? rest : [mode, ...rest]
run(process.execPath, [
  // MB. The server of the modules makes much garbage, which takes time to collect often.
  '--max-semi-space-size=64',
  'node_modules/vitest/vitest.mjs',
  ...(bench ? ['bench', '--run', '--project=new pages*'] : ['run']),
  ...filters,
])
// This measures the built viewer, which the benchmarks above don't load.
if (bench && filters.length === 0) run(process.execPath, ['tools/bench-first-file.mjs'])
