/*
 * Checks when a PdfPage shows its canvas, on fake time. The page proxy keeps the drawing open:
 * calling `draw` stands for the first operation arriving, and only cancelling settles the promise.
 * So each drawing here ends in a failure, kept or dropped by whether it had begun.
 */
import type { PDFPageProxy } from 'pdfjs-dist'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { Deferred } from '#common/waiting/deferred.ts'
import { PageCanvases } from './page-canvases.ts'
import { PdfPage } from './pdf-page.ts'

let page: PdfPage
/** Draws one operation, as the library does when the worker has read the page. */
let draw: (index: number) => boolean

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const proxy = {
    pageNumber: 1,
    getViewport: () => ({ width: 10, height: 10 }),
    render({ operationsFilter }: { operationsFilter: typeof draw }) {
      draw = operationsFilter
      const drawing = new Deferred<void>()
      // Rejects as a cancelled task does; otherwise the awaiting `render()` would never resolve.
      return { promise: drawing.promise, cancel: () => drawing.reject(new Error('Cancelled.')) }
    },
    cleanup() {},
  }
  page = new PdfPage(proxy as unknown as PDFPageProxy, {
    watermark: null,
    copyable: true,
    isFileLoaded: () => true,
    canvases: new PageCanvases(),
    onShow() {},
  })
})
afterEach(() => {
  page.destroy()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const isShown = () => page.getPage().querySelector('canvas') !== null

it('stays white until its content comes, however late, and then has its whole time to be drawn', async () => {
  void page.render()
  await vi.advanceTimersByTimeAsync(30_000)
  expect(isShown()).toBe(false)
  // Some 60 checks, one every 500 ms, have passed by now without showing anything; the next one
  // finds the drawing begun.
  draw(0)
  await vi.advanceTimersByTimeAsync(5000)
  expect(isShown()).toBe(true)
  await vi.advanceTimersByTimeAsync(60_000)
  // The same promise as the first call's, fulfilled although the drawing was broken off.
  expect(await page.render()).toBe(page.getPage())
  expect(isShown()).toBe(true)
})

it('stays white, and lets others be drawn, when its content never comes', async () => {
  const drawing = page.render()
  await vi.advanceTimersByTimeAsync(120_000)
  expect(await drawing).toBeNull()
  expect(isShown()).toBe(false)
})
