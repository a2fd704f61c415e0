// node tools/count-costs.mjs FILE…
// Says which share of their limits in common/painting/costs.ts the fullest pages, slides and drawings (.svg) of files take.
// What people make should stay below half of a limit; only what was made to do harm may exceed it. The comments there tell
// what thousands of files need. To count that again, give it as many files as can be had: those that office programs are
// tested with, and the icons, maps and plots that packages bring along.
import { readFile } from 'node:fs/promises'
import { basename, extname } from 'node:path'
import { createServer } from 'vite'
import { ensureChromium, launchChromium } from './chromium.mjs'
import { projectFolder } from './install.mjs'

ensureChromium()
const server = await createServer({ root: projectFolder, logLevel: 'error' })
await server.listen()
const browser = await launchChromium()
const page = await browser.newPage()
await page.goto(`${server.resolvedUrls.local[0]}pages/browser/index.html`)
await page.evaluate(watchBudgets)

/** The share of each file, by what was counted: pages or drawings */
const counts = new Map()
for (const file of process.argv.slice(2)) {
  const name = basename(file)
  const content = (await readFile(file)).toString('base64')
  const count = extname(file) === '.svg' ? countDrawing : countPages
  try {
    const [what, share] = await page.evaluate(count, { name, content })
    if (!counts.has(what)) counts.set(what, [])
    counts.get(what).push({ share, name })
  } catch (error) {
    console.log(`${name} can't be read: ${error.message.split('\n')[0]}`)
  }
}
await browser.close()
await server.close()

const percent = share =>
  share === Number.POSITIVE_INFINITY ? 'too much' : `${(100 * share).toFixed(1)} %`
for (const [what, all] of counts) {
  all.sort((one, other) => other.share - one.share)
  const most = all.slice(0, 5).map(({ share, name }) => `${percent(share)} in ${name}`)
  console.log(`\n${what}: ${all.length}, half of them up to ${percent(all[all.length >> 1].share)}`)
  console.log(`  most: ${most.join(', ')}`)
}

/** Runs in the page, as the functions below do. Collects the budgets of all pages: each is asked before it is spent. */
async function watchBudgets() {
  const { PageBudget } = await import('/common/painting/page-budget.ts')
  window.budgets = new Set()
  for (const ask of ['paint', 'adorn', 'layOut', 'layOutPart']) {
    const answer = PageBudget.prototype[ask]
    PageBudget.prototype[ask] = function (...question) {
      window.budgets.add(this)
      return answer.apply(this, question)
    }
  }
}

async function countPages({ name, content }) {
  const { readOfficeFile } = await import('/converter/read-office-file.ts')
  window.budgets.clear()
  const reading = readOfficeFile(Uint8Array.fromBase64(content), name.split('.').pop(), () => {})
  while (!(await reading.next()).done);
  const shares = Array.from(window.budgets, budget =>
    budget.refusals ? Infinity : budget.spentShare,
  )
  return ['fullest pages of files', Math.max(0, ...shares)]
}

async function countDrawing({ content }) {
  const { redrawSvg } = await import('/common/svg/redraw-svg.ts')
  const { mostOfDrawing, svgCosts } = await import('/common/painting/costs.ts')
  const drawing = redrawSvg(Uint8Array.fromBase64(content))
  return ['drawings', drawing ? (drawing.pointCount * svgCosts.point) / mostOfDrawing : Infinity]
}
