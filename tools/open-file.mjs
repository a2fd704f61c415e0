import { stat } from 'node:fs/promises'
import { basename } from 'node:path'

/** How long the checks wait for a file, in ms: far longer than any takes, as the machine may be busy. */
export const patience = 60_000

/**
 * Opens a file in the viewer page as the host app does and waits until the document or the
 * fallback panel stands, at most `wait` seconds.
 *
 * Gives the outcome record and the page, which the caller closes. A page that hangs answers
 * nothing any more: ask it only through `within`.
 */
export async function openFile(browser, viewer, file, { wait, size, scroll = 0 }) {
  const context = await browser.newContext({ viewport: size, deviceScaleFactor: 1 })
  const page = await context.newPage()
  const errors = []
  collectErrors(page, errors)

  const record = { file, outcome: 'timeout', reason: undefined, ms: undefined, pages: undefined }
  const open = async () => {
    const bytes = (await stat(file)).size
    await page.goto(viewer.address)
    const item = { name: basename(file), size: bytes, url: viewer.publish(file) }
    Object.assign(record, await previewAndWait(page, item))
    await page.evaluate(comeToRest)
    if (scroll) {
      await page.evaluate(scrollDocument, scroll)
      await page.evaluate(comeToRest)
    }
    record.pages = await page.evaluate(countPages)
  }
  await within(wait * 1000, open()).catch(error => errors.push(error.message))
  return { record: { ...record, errors }, page, context }
}

/** Adds to the list what the page throws, and what it logs as an error. */
export function collectErrors(page, errors) {
  page.on('pageerror', error => errors.push(error.message))
  page.on('console', message => message.type() === 'error' && errors.push(message.text()))
}

/** Settles like `promise`, or with undefined after `ms` milliseconds. */
export function within(ms, promise) {
  let timer
  const limit = new Promise(resolve => {
    timer = setTimeout(resolve, ms)
  })
  return Promise.race([promise, limit]).finally(() => clearTimeout(timer))
}

/** What a document says. Sheets are painted: their cells come as a person copies them all. */
export async function readText(page) {
  const grid = page.locator('.om-xlsx-view .table-wrapper')
  if (!(await grid.isVisible()))
    return page.evaluate(() => document.querySelector('.wrapper')?.innerText)
  await grid.click()
  await page.keyboard.press('Control+A')
  return page.evaluate(copySelection)
}

/** `readyMs` counts from the beginning of the page until it can open a file, `ms` from there until it stands. */
export async function previewAndWait(page, item) {
  const { readyMs, start } = await page.evaluate(preview, item)
  const { standsAt, ...outcome } = await page.evaluate(waitUntilStands)
  return { ...outcome, ms: Math.round(standsAt - start), readyMs }
}

// The functions below run in the page.

async function preview({ name, size, url }) {
  const { OM } = window
  const initStart = performance.now()
  await OM.init('enu')
  const start = performance.now()
  const [{ domContentLoadedEventEnd }] = performance.getEntriesByType('navigation')
  await OM.preview(name, size, url)
  return { readyMs: Math.round(domContentLoadedEventEnd + start - initStart), start }
}

/** Waits until the document or the fallback panel shows. */
export async function waitUntilStands() {
  const visible = element => element?.checkVisibility() === true
  for (;;) {
    await new Promise(requestAnimationFrame)
    const standsAt = performance.now()
    const panel = document.querySelector('.om-fallback-panel')
    if (visible(panel)) return { outcome: 'fallback', reason: panel.innerText.trim(), standsAt }
    const view = [...document.querySelectorAll('.wrapper > *')].find(visible)
    if (view && !visible(document.querySelector('.loading'))) return { outcome: 'shown', standsAt }
  }
}

/** Pages are added and drawn after the first one shows: waits until nothing has changed for a while. */
export async function comeToRest() {
  // ms
  const quiet = 400
  const longest = 10_000
  const end = performance.now() + longest
  let changed = performance.now()
  const observer = new MutationObserver(() => {
    changed = performance.now()
  })
  observer.observe(document.querySelector('.wrapper'), { childList: true, subtree: true })
  // A long table changes nothing until all of it is drawn.
  const isBusy = () => document.querySelector('.wrapper [aria-busy="true"]') !== null
  while (performance.now() < (isBusy() ? end : Math.min(changed + quiet, end))) {
    await new Promise(resolve => setTimeout(resolve, 50))
  }
  observer.disconnect()
}

/** The document scrolls in the area with the most content; small ones are lists and bars. */
function scrollDocument(pixels) {
  const areas = [...document.querySelectorAll('.wrapper *')].filter(
    element => element.scrollHeight > element.clientHeight + 1 && element.clientHeight > 100,
  )
  const area = areas.sort((a, b) => b.scrollHeight - a.scrollHeight)[0]
  area?.scrollTo({ top: pixels, behavior: 'instant' })
}

function countPages() {
  // The floating bar says "3 / 12".
  const total = /\d+$/.exec(document.querySelector('.pager')?.textContent.trim() ?? '')
  return total ? Number(total[0]) : undefined
}

function copySelection() {
  const clipboardData = new DataTransfer()
  const event = new ClipboardEvent('copy', { bubbles: true, cancelable: true, clipboardData })
  document.body.dispatchEvent(event)
  return clipboardData.getData('text/plain')
}
