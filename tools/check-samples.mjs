// Opens every sample document from the page of npm start, as people do, and fails when one does not end as
// samples/outcomes.json says: "shown", or the text of the fallback panel.
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { chromium } from 'playwright'
import { chromiumPath, ensureChromium, quietChromiumFlags } from './chromium.mjs'
import { projectFolder } from './install.mjs'
import { comeToRest, waitUntilStands, within } from './open-file.mjs'
import { serveHostPage } from './serve-host-page.mjs'

/** ms */
const PATIENCE = 30_000

ensureChromium()
const outcomes = JSON.parse(await readFile(join(projectFolder, 'samples/outcomes.json'), 'utf8'))
const { resolvedUrls } = await serveHostPage()
const address = `${resolvedUrls.local[0]}host/`
const browser = await chromium.launch({ executablePath: chromiumPath(), args: quietChromiumFlags })

const names = new Set([...Object.keys(outcomes), ...(await offeredSamples())])
let failed = 0
for (const name of names) {
  const { outcome, errors } = await openSample(name)
  const good = outcome === outcomes[name] && errors.length === 0
  if (!good) failed++
  console.log(`${good ? 'ok  ' : 'FAIL'} ${name}: ${outcome}`)
  if (!good) console.log(`     expected: ${outcomes[name]}`, errors.join('\n     '))
}
console.log(`samples: ${names.size - failed} passed, ${failed} failed`)
process.exit(failed ? 1 : 0)

async function offeredSamples() {
  const page = await browser.newPage()
  await page.goto(address)
  return page.getByRole('navigation').getByRole('link').allTextContents()
}

async function openSample(name) {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } })
  const errors = []
  page.on('pageerror', error => errors.push(error.message))
  page.on('console', message => message.type() === 'error' && errors.push(message.text()))
  const open = async () => {
    await page.goto(address)
    await page.getByRole('link', { name }).click()
    const frame = await (await page.waitForSelector('iframe:not(.loading)')).contentFrame()
    const { outcome, reason } = await frame.evaluate(waitUntilStands)
    await frame.evaluate(comeToRest)
    return reason ?? outcome
  }
  const outcome = await within(PATIENCE, open()).catch(error => void errors.push(error.message))
  return { outcome, errors }
}
