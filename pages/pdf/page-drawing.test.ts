/*
 * Shows a blank 40-page PDF in a real pdf.js viewer and lists each page number as its drawing
 * ends. The list must reach a higher count at each scroll step and finish without repeats.
 */
import { PDFDocument } from '@cantoo/pdf-lib'
import { AnnotationEditorType } from 'pdfjs-dist'
import { EventBus, PDFLinkService, PDFViewer } from 'pdfjs-dist/web/pdf_viewer.mjs'
import { expect, it, vi } from 'vitest'
import { getDocument } from '#common/pdf-library/library.ts'
import './preview.css'
import 'pdfjs-dist/web/pdf_viewer.css'
import { PageDrawing } from './page-drawing.ts'

it('draws the pages around the view too, and none twice while somebody scrolls', async () => {
  const file = await PDFDocument.create()
  for (let page = 0; page < 40; page++) file.addPage([160, 90])
  const pdf = await getDocument({ data: await file.save() }).promise

  document.body.innerHTML = '<div id="viewerContainer"><div class="pdfViewer"></div></div>'
  const container = document.body.firstElementChild as HTMLDivElement
  const eventBus = new EventBus()
  const linkService = new PDFLinkService({ eventBus })
  const viewer = new PDFViewer({
    container,
    eventBus,
    linkService,
    removePageBorders: true,
    annotationEditorMode: AnnotationEditorType.DISABLE,
  })
  const drawn: number[] = []
  eventBus.on('pagerendered', ({ pageNumber }: { pageNumber: number }) => drawn.push(pageNumber))
  viewer.setDocument(pdf)
  await new Promise(resolve => eventBus.on('pagesinit', resolve))
  // At scale 1 pdf.js shows a point as 96/72 px, so 0.75 makes each page 160 by 90 px.
  viewer.currentScale = 0.75
  new PageDrawing(container, viewer, pdf, eventBus).drawNearbyPages()

  // A page takes 100 px with its gap: eight are in view, and four more are drawn below it.
  const areDrawn = (count: number) =>
    vi.waitFor(() => expect(drawn.length).toBeGreaterThanOrEqual(count))
  // With eight in view, max(10, 2 * 8) = 16 pages are kept, which leaves (16 - 8) / 2 = 4 for
  // either side.
  await areDrawn(12)
  for (const top of [100, 200, 300, 400, 500]) {
    container.scrollTop = top
    await areDrawn(12 + top / 100)
  }
  // A set drops duplicates, so a page drawn twice would make the list longer than its set.
  expect(drawn).toHaveLength(new Set(drawn).size)
})
