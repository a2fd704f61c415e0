import type { PDFPageProxy } from 'pdfjs-dist'
import { expect, it } from 'vitest'
import { Deferred } from '#common/deferred.ts'
import { PageCanvases } from './page-canvases.ts'
import { PdfPage } from './pdf-page.ts'

it('shows no canvas that is still black, however late the content of its page comes', async () => {
  let draw: ((index: number) => boolean) | undefined
  const proxy = {
    pageNumber: 1,
    getViewport: () => ({ width: 10, height: 10 }),
    render: ({ operationsFilter }: { operationsFilter: (index: number) => boolean }) => {
      draw = operationsFilter
      const drawing = new Deferred<void>()
      return { promise: drawing.promise, cancel: () => drawing.reject(new Error('Cancelled.')) }
    },
    cleanup: () => {},
  }
  const page = new PdfPage(proxy as unknown as PDFPageProxy, {
    watermark: null,
    copyable: true,
    isFileLoaded: () => false,
    canvases: new PageCanvases(),
  })
  void page.render()
  const isShown = () => page.getPage().querySelector('canvas') !== null
  await new Promise(resolve => setTimeout(resolve, 700))
  expect(isShown()).toBe(false)
  draw!(0)
  await expect.poll(isShown).toBe(true)
  page.destroy()
})
