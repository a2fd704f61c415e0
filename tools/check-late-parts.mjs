// Opens workbooks that need one late part of the viewer each, on a page that has loaded nothing else. Fails where one
// ends in the fallback panel, at once or later, throws, or shows other texts. Then takes the late parts away: the cells
// have to stand, and the person has to hear of what is missing.
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { ensureChromium, launchChromium } from './chromium.mjs'
import { latePartFiles, writeWorkbook } from './late-part-files.mjs'
import { collectErrors, patience, previewAndWait, readText, within } from './open-file.mjs'
import { serveViewer } from './viewer-server.mjs'

/** What workbooks load after their first sheet, or for it where it can't be shown without. */
const lateParts = /\/(?:formulas|function-table|cell-followers|validation-plugin)-[^/]*\.js$/

/** Files whose cells show even if the late parts never come. The others wait for them. */
const shownWithout = ['no-result.xlsx', 'typed-list.xlsx']

ensureChromium()
const folder = await mkdtemp(join(tmpdir(), 'late-parts-'))
const viewer = await serveViewer()
const browser = await launchChromium()
let failed = 0

for (const [name, { text, ...content }] of Object.entries(latePartFiles)) {
  const bytes = writeWorkbook(content)
  const file = join(folder, name)
  await writeFile(file, bytes)
  const item = { name, size: bytes.length, url: viewer.publish(file) }
  const { errors, shown } = await open(item)
  report(name, errors.length === 0 && shown.text === text && !shown.isMissingSome, {
    errors,
    shown,
  })
  if (!shownWithout.includes(name)) continue
  const less = await open(item, lateParts)
  report(
    `${name} without late parts`,
    less.shown.outcome === 'shown' && less.shown.isMissingSome,
    less,
  )
}

await browser.close()
await viewer.close()
await rm(folder, { recursive: true })
console.log(`late parts: ${failed ? `${failed} failed` : 'all passed'}`)
process.exit(failed ? 1 : 0)

function report(name, isGood, found) {
  if (!isGood) failed++
  console.log(`${isGood ? 'ok  ' : 'FAIL'} ${name}`)
  if (!isGood) console.log('    ', JSON.stringify(found))
}

async function open(item, blocked) {
  const context = await browser.newContext({ viewport: { width: 1000, height: 800 } })
  const page = await context.newPage()
  const errors = []
  collectErrors(page, errors)
  if (blocked) await page.route(blocked, route => route.abort())
  const look = async () => {
    await page.goto(viewer.address)
    const { outcome } = await previewAndWait(page, item)
    // A late part that fails may replace the sheet by the fallback panel.
    const end = page.locator('.om-fallback-panel:visible, .om-missing-parts')
    await (blocked ? end.waitFor() : page.waitForLoadState('networkidle'))
    const isPanel = await page.locator('.om-fallback-panel').isVisible()
    const isMissingSome = await page.locator('.om-missing-parts').isVisible()
    const text = isPanel ? undefined : (await readText(page)).replaceAll('\r', '').trim()
    return { outcome: isPanel ? 'fallback' : outcome, text, isMissingSome }
  }
  const shown =
    (await within(patience, look()).catch(error => void errors.push(error.message))) ?? {}
  await context.close()
  return { errors, shown }
}
