// Opens every sample document from the page of npm start, as people do, and fails when one does not end as
// samples/outcomes.json says: "shown", or the text of the fallback panel. In Chromium and in WebKit, which is the
// engine of every web view on iPhones.
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { ensureChromium, launchChromium } from './chromium.mjs'
import { projectFolder } from './install.mjs'
import { collectErrors, comeToRest, patience, waitUntilStands, within } from './open-file.mjs'
import { contentPolicy, serveHostPage } from './serve-host-page.mjs'
import { ensureWebkit, startWebkit } from './webkit.mjs'

ensureChromium()
ensureWebkit()
const readText = path => readFile(join(projectFolder, path), 'utf8')
const outcomes = JSON.parse(await readText('samples/outcomes.json'))
const { resolvedUrls } = await serveHostPage()
const address = `${resolvedUrls.local[0]}host/`
const browser = await launchChromium()
const webkit = await startWebkit()

/**
 * Names from both sides, so a sample that the page offers but outcomes.json lacks fails too:
 * "shown" is compared with undefined.
 */
const names = new Set([...Object.keys(outcomes), ...(await offeredSamples())])
let failed = 0
// One sample after the other, as `openInWebkit` uses the same session each time.
for (const [engine, open] of Object.entries({ Chromium: openInChromium, WebKit: openInWebkit })) {
  for (const name of names) {
    const errors = []
    const opening = within(patience, open(name, errors))
    // A timeout or throw leaves the outcome undefined. That equals the expectation of an unlisted
    // name, so the message in `errors` is what makes it fail.
    const outcome = await opening.catch(error => void errors.push(error.message))
    const good = outcome === outcomes[name] && errors.length === 0
    if (!good) failed++
    console.log(`${good ? 'ok  ' : 'FAIL'} ${name} in ${engine}: ${outcome}`)
    if (!good) console.log(`     expected: ${outcomes[name]}`, errors.join('\n     '))
  }
}
if (!(await readText('README.md')).includes(contentPolicy)) {
  failed++
  console.log('FAIL README.md has another content policy than the pages that were opened.')
}
console.log(`samples: ${failed ? `${failed} failed` : 'all passed'}`)
// Ends the process although the server and both browsers are still running.
process.exit(failed ? 1 : 0)

async function offeredSamples() {
  // `allTextContents` doesn't wait for links, so they have to be there when `goto` returns.
  const page = await browser.newPage()
  await page.goto(address)
  return page.getByRole('navigation').getByRole('link').allTextContents()
}

async function openInChromium(name, errors) {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } })
  collectErrors(page, errors)
  await page.goto(address)
  // Matches parts of a link's name as well, and a click needs exactly one match: no sample's name
  // may be contained in another's.
  await page.getByRole('link', { name }).click()
  const frame = await (await page.waitForSelector('iframe:not(.loading)')).contentFrame()
  const { outcome, reason } = await frame.evaluate(waitUntilStands)
  await frame.evaluate(comeToRest)
  // The reason comes first, so a panel is compared by its text and a file without a reason by its
  // outcome, such as "shown".
  return reason ?? outcome
}

async function openInWebkit(name, errors) {
  await webkit.open(`${address}?sample=${encodeURIComponent(name)}`)
  // Before `enterFrame`, as it looks for the iframe from the host page. The list is on the
  // viewer's own window, so it is read inside the frame.
  await webkit.run(noteErrors)
  await webkit.enterFrame('iframe')
  const { outcome, reason } = await webkit.run(waitUntilStands)
  await webkit.run(comeToRest)
  errors.push(...(await webkit.run(() => window.errors)))
  return reason ?? outcome
}

/** Runs in the page that has the viewer in a frame. */
async function noteErrors() {
  let viewer
  // The iframe may be absent at first, or its window may not have `OM` yet, so both are looked up
  // again every 10 ms.
  while (!viewer?.OM) {
    await new Promise(resolve => setTimeout(resolve, 10))
    viewer = document.querySelector('iframe')?.contentWindow
  }
  viewer.errors = []
  viewer.addEventListener('error', event => viewer.errors.push(event.message))
  viewer.addEventListener('unhandledrejection', event => viewer.errors.push(String(event.reason)))
}
