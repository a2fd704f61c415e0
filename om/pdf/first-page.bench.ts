import { getDocument, PDFWorker } from 'pdfjs-dist/legacy/build/pdf.mjs'
import { bench, describe } from 'vitest'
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
const options = { time: 4000, warmupIterations: 5 }

// Both open the file with a worker that runs already, draw the first page at the same size, and close it.
describe('time to the first drawn page', () => {
  bench(
    'the bare library',
    async () => {
      const loadingTask = getDocument({ data: await file.arrayBuffer(), worker })
      const page = await (await loadingTask.promise).getPage(1)
      const viewport = page.getViewport({ scale: (0.95 * root.clientWidth) / 612 })
      const canvas = document.createElement('canvas')
      canvas.width = viewport.width
      canvas.height = viewport.height
      document.body.append(canvas)
      await page.render({ canvas, viewport }).promise
      canvas.remove()
      await loadingTask.destroy()
    },
    options,
  )

  bench(
    'the viewer',
    async () => {
      const firstPage = new Promise<void>(resolve => {
        const observer = new MutationObserver(() => {
          const [page] = pdfStores.useComponentStore().component?.getPages() ?? []
          if (!page) return
          observer.disconnect()
          void page.render().then(() => resolve())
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
