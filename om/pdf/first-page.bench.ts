/*
 * Compares how long the bare library and the viewer take to draw the first page of the same file
 * of 50 pages. `measure` adds the duration of each drawing to `clock`, and the benchmark reads its
 * time from there, so clearing up and the pauses between runs don't show in the results.
 */
import { bench, describe } from 'vitest'
import { getDocument, PDFWorker } from '#common/pdf-library/library.ts'
import { sleep } from '#common/waiting/sleep.ts'
import { Viewer } from '#om/shell/viewer/viewer.ts'
import { pdfStores } from './stores.ts'
import { makePdf } from './testing/make-pdf.ts'
import './module.ts'

const lines = Array.from({ length: 40 }, (_, line) => `Line ${line} of a page full of plain text.`)
const file = await makePdf({ pages: Array.from({ length: 50 }, () => ({ lines })) })

const root = document.createElement('div')
document.body.append(root)
const viewer = new Viewer({ rootEl: root, hideHeader: true })
const worker = new PDFWorker()

/** ms in which a document is closed, and its worker free again */
const closingTime = 150

/** Stands still while documents are closed. */
let clock = 0
const options = { now: () => clock, time: 1500, warmupTime: 300 }

async function measure(drawFirstPage: () => Promise<unknown>): Promise<void> {
  const start = performance.now()
  await drawFirstPage()
  clock += performance.now() - start
}

// Both open the file with a worker that runs already and draw the first page at the same size.
describe('time to the first drawn page', () => {
  bench(
    'the bare library',
    async () => {
      const canvas = document.createElement('canvas')
      document.body.append(canvas)
      await measure(async () => {
        // Reads the bytes anew in each run, because the library hands the buffer over to its
        // worker and leaves it empty here.
        const pdf = await getDocument({ data: await file.arrayBuffer(), worker }).promise
        const page = await pdf.getPage(1)
        // A root 1224 px wide gives a scale of 0.95 * 1224 / 612 = 1.9.
        const viewport = page.getViewport({ scale: (0.95 * root.clientWidth) / 612 })
        canvas.width = viewport.width
        canvas.height = viewport.height
        await page.render({ canvas, viewport }).promise
        void pdf.loadingTask.destroy()
      })
      canvas.remove()
      // Outside `measure`, so `clock` stands still while the worker gets free for the next run.
      await sleep(closingTime)
    },
    options,
  )

  bench(
    'the viewer',
    async () => {
      await measure(async () => {
        viewer.show([{ id: 'bench', name: file.name, size: file.size, blob: file }])
        await drawnPage()
      })
      viewer.clear()
      await sleep(closingTime)
    },
    options,
  )
})

function drawnPage(): Promise<unknown> {
  return new Promise(resolve => {
    // The page appears some time after `show`, so each change below `root` prompts another look.
    // Disconnecting before `render` keeps the changes that drawing makes from starting it again.
    const observer = new MutationObserver(() => {
      const [page] = pdfStores.useComponentStore().component?.getPages() ?? []
      if (!page) return
      observer.disconnect()
      resolve(page.render())
    })
    observer.observe(root, { childList: true, subtree: true })
  })
}
