import { ensureChromium, launchChromium } from './chromium.mjs'
import { openFile, readText, within } from './open-file.mjs'
import { serveViewer } from './viewer-server.mjs'

const AT_ONCE = 4
/** ms */
const TEXT_LIMIT = 20_000

/**
 * Opens the files in the built viewer, several at a time, and hands each outcome record to
 * `report`, in the order in which they end. With `picture`, writes a screenshot to the path that it
 * gives for the file; with `text`, the record has what the document says.
 */
export async function shootFiles(files, { picture, report, text = false, ...options }) {
  ensureChromium()
  const viewer = await serveViewer()
  const browser = await launchChromium()
  const waiting = [...files]
  const shootNext = async () => {
    for (let file = waiting.shift(); file !== undefined; file = waiting.shift()) {
      const { record, page, context } = await openFile(browser, viewer, file, options)
      if (picture) await within(5000, page.screenshot({ path: picture(file) })).catch(() => {})
      // Last, as the cells of a sheet are selected for it.
      if (text) {
        const reading = readText(page).catch(error => void record.errors.push(error.message))
        record.text = await within(TEXT_LIMIT, reading)
      }
      report(record)
      // A hanging page never answers that it closed; the browser's end takes it along.
      await within(2000, context.close())
    }
  }
  await Promise.all(Array.from({ length: AT_ONCE }, shootNext))
  await within(5000, browser.close())
  await viewer.close()
}
