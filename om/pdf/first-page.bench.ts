import {
  getDocument,
  type PDFDocumentLoadingTask,
  PDFWorker,
} from 'pdfjs-dist/legacy/build/pdf.mjs'
import { bench, describe } from 'vitest'
import { Viewer } from '#om/shell/viewer/viewer.ts'
import { makePdf } from './testing/make-pdf.ts'
import './module.ts'

const lines = Array.from({ length: 40 }, (_, line) => `Line ${line} of a page full of plain text.`)
const file = await makePdf({ pages: Array.from({ length: 50 }, () => ({ lines })) })

const root = document.createElement('div')
document.body.append(root)
const viewer = new Viewer({ rootEl: root })
const options = { time: 3000, warmupIterations: 3 }

async function drawFirstPage(loadingTask: PDFDocumentLoadingTask): Promise<void> {
  const page = await (await loadingTask.promise).getPage(1)
  const viewport = page.getViewport({ scale: (0.95 * root.clientWidth) / 612 })
  const canvas = document.createElement('canvas')
  canvas.width = viewport.width
  canvas.height = viewport.height
  document.body.append(canvas)
  await page.render({ canvas, viewport }).promise
  canvas.remove()
  void loadingTask.destroy()
}

// All open the file, draw its first page at the same size, and close it.
describe('time to the first drawn page', () => {
  bench(
    'the bare library',
    async () => drawFirstPage(getDocument({ data: await file.arrayBuffer() })),
    options,
  )

  const worker = new PDFWorker()
  bench(
    'the bare library with a worker that runs already',
    async () => drawFirstPage(getDocument({ data: await file.arrayBuffer(), worker })),
    options,
  )

  bench(
    'the viewer',
    async () => {
      const firstPage = new Promise<void>(resolve => {
        const observer = new MutationObserver(() => {
          // The text over a page follows as soon as the page is drawn.
          if (!root.querySelector('.orli-om-pdf-page-text-layer')) return
          observer.disconnect()
          resolve()
        })
        observer.observe(root, { childList: true, subtree: true })
      })
      viewer.show([{ id: 'bench', name: file.name, size: file.size, blob: file }])
      await firstPage
      viewer.clear()
    },
    options,
  )
})
