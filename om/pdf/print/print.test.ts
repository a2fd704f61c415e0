/*
 * Tests both ways of printing: a plain file goes to the browser's own PDF printing as a blob URL,
 * an encrypted one becomes pictures of its pages in an iframe. Spies stand in for the steps that
 * would print, so no dialog opens. The last two tests look at what becomes of a page that yields
 * no picture.
 */
import { afterAll, afterEach, expect, it, vi } from 'vitest'
import { useItemStore } from '#om/shell/stores/item.ts'
import type { PdfViewHandler } from '../pdf-view-handler.ts'
import { pdfStores, usePdfPasswordStore } from '../stores.ts'
import { makePdf } from '../testing/make-pdf.ts'
import { appears, openPdf, showPdf, viewer } from '../testing/open-pdf.ts'
import { showPageImages } from './page-images.ts'

const handler = () => viewer.getActiveHandler() as PdfViewHandler

// The spy on the canvas prototype would otherwise reach into later tests.
afterEach(() => vi.restoreAllMocks())
afterAll(() => viewer.clear())

it('has the browser print the file itself', async () => {
  await openPdf(await makePdf({ pages: [{}] }))
  const print = vi.spyOn(handler().getView(), 'printOriginal').mockResolvedValue(true)
  expect(await handler().print()).toBe(true)
  expect(print).toHaveBeenCalledWith(expect.stringMatching(/^blob:/))
})

it('prints an encrypted file as pictures of its pages', async () => {
  // openPdf would wait for the success state, but here the password dialog comes first.
  showPdf(await makePdf({ pages: [{}, {}], password: 'secret' }))
  await appears('.om-password-dialog')
  await usePdfPasswordStore().config!.validator('secret')
  await vi.waitFor(() => expect(useItemStore().isActionEnabled('print')).toBe(true))

  const pages = pdfStores.useComponentStore().component!
  // Runs the real callback on a frame that is in the document, as a detached iframe has no
  // contentDocument.
  const printed = vi.spyOn(handler(), 'printIFrame').mockImplementation(async render => {
    const frame = document.body.appendChild(document.createElement('iframe'))
    try {
      expect(await render(frame)).toBe(true)
      const images = [...frame.contentDocument!.images]
      const { naturalWidth: width, naturalHeight: height } = images[0]!
      expect(images).toHaveLength(2)
      // makePdf's default page is 612 by 792; two decimals leave room for sides rounded to whole
      // pixels.
      expect(width / height).toBeCloseTo(612 / 792, 2)
      expect(frame.contentDocument!.head.textContent).toContain(
        `@page { size: ${width + 1}px ${height + 1}px; margin: 0px; }`,
      )
      return true
    } finally {
      frame.remove()
    }
  })
  expect(await handler().print()).toBe(true)
  expect(printed).toHaveBeenCalledOnce()
  expect(await pages.renderImages()).toHaveLength(2)
})

it('tries a page again whose picture is missing from the last print', async () => {
  await openPdf(await makePdf({ pages: [{}] }))
  const pages = pdfStores.useComponentStore().component!
  // Just the first call fails. If the null were kept, the second renderImages would give it again.
  vi.spyOn(HTMLCanvasElement.prototype, 'toBlob').mockImplementationOnce(done => done(null))
  expect(await pages.renderImages()).toEqual([null])
  expect(await pages.renderImages()).toEqual([expect.stringMatching(/^blob:/)])
})

it('prints nothing without a picture of the first page', async () => {
  const frame = document.body.appendChild(document.createElement('iframe'))
  expect(await showPageImages(frame, [null])).toBe(false)
  frame.remove()
})
