/*
 * Checks the limits on drawing, both through the PDF library's own rendering and directly on
 * canvases from `LimitedCanvasFactory`. Mocked clocks jump ahead at each reading, so that work
 * seems slow without making the tests slow. Each mock is restored before the test ends, since a
 * running clock would distort the tests after it.
 */
import { PDFName, type PDFPage } from '@cantoo/pdf-lib'
import { expect, it, vi } from 'vitest'
import { EndlessDrawingError } from '#common/pdf-library/drawing-pace.ts'
import { getDocument } from '#common/pdf-library/library.ts'
import { makePdf } from '../testing/make-pdf.ts'
import { LimitedCanvasFactory, limitLetterLines } from './drawing-limits.ts'
import { PageCanvases } from './page-canvases.ts'

it('lets the browser have its turn after each operation that takes long, also when there are few', async () => {
  const change = ([page]: readonly PDFPage[]) => page!.drawRectangle({ width: 9, height: 9 })
  const file = await makePdf({ pages: [{}], change })
  const opening = getDocument({ data: await file.arrayBuffer() })
  const page = await (await opening.promise).getPage(1)
  // Each look at the clock is a second later than the one before, so every operation seems to take
  // long.
  let time = 0
  vi.spyOn(Date, 'now').mockImplementation(() => (time += 1000))
  const canvas = new PageCanvases().create(1, 612, 792)
  const task = page.render({ canvas, viewport: page.getViewport({ scale: 1 }) })
  let turns = 0
  // The library hands over the rest of its work here and waits; without the call of `goOn`, the
  // drawing would never end.
  task.onContinue = (goOn: () => void) => {
    turns += 1
    goOn()
  }
  await task.promise
  vi.restoreAllMocks()
  await opening.destroy()
  expect(turns).toBeGreaterThan(3)
})

it('draws what comes after a pattern that takes too long', async () => {
  const change = ([page]: readonly PDFPage[]) => {
    const { context } = page!.doc
    // The tile alone holds 99 rectangles, and each reading of the mocked clock adds 50 ms, so the
    // pattern soon seems to take too long.
    const tile = context.stream('0 0 9 9 re f '.repeat(99), {
      PatternType: 1,
      PaintType: 1,
      TilingType: 1,
      BBox: [0, 0, 9, 9],
      XStep: 9,
      YStep: 9,
      Resources: {},
    })
    const patterns = context.obj({ Tile: context.register(tile) })
    page!.node.normalizedEntries().Resources.set(PDFName.of('Pattern'), patterns)
    // The second rectangle is red and reaches from 200 to 299. It uses no pattern, so it shows
    // whether drawing went on.
    const content = '/Pattern cs /Tile scn 0 0 99 99 re f 1 0 0 rg 200 0 99 99 re f'
    page!.node.addContentStream(context.register(context.stream(content)))
  }
  const file = await makePdf({ pages: [{ size: [300, 100] }], change })
  const opening = getDocument({ data: await file.arrayBuffer() })
  const page = await (await opening.promise).getPage(1)
  let time = performance.now()
  vi.spyOn(performance, 'now').mockImplementation(() => (time += 50))
  const canvas = new PageCanvases().create(1, 300, 100)
  await page.render({ canvas, viewport: page.getViewport({ scale: 1 }) }).promise
  vi.restoreAllMocks()
  await opening.destroy()
  // The point at 250, 50 is inside the red rectangle and far from the pattern, which ends at 99.
  expect([...canvas.getContext('2d')!.getImageData(250, 50, 1, 1).data]).toEqual([255, 0, 0, 255])
})

it('ends a pattern that repeats its tile for ever, and lets the next one be drawn', async () => {
  const factory = new LimitedCanvasFactory()
  const tile = factory.create(1, 1).canvas!
  const drawForEver = () => {
    const { context } = factory.create(1, 1)
    // The loop has no way out but an error. The canvas counts its pictures, and from the sixth on
    // each one is followed by `drawingPace`.
    for (;;) context!.drawImage(tile, 0, 0)
  }
  expect(drawForEver).toThrow(EndlessDrawingError)
  await Promise.resolve()
  factory.create(1, 1).context!.drawImage(tile, 0, 0)
})

it('lets a large scan become small in steps, however long they take', () => {
  const factory = new LimitedCanvasFactory()
  const scan = factory.create(1, 1).canvas!
  const { context } = factory.create(1, 1)
  let time = performance.now()
  vi.spyOn(performance, 'now').mockImplementation(() => (time += 1000))
  const shrink = () => {
    // Five is just what `fewPictures` leaves uncounted, so even steps of a second each raise no
    // error. A sixth would be followed.
    for (let step = 0; step < 5; step++) context!.drawImage(scan, 0, 0)
  }
  expect(shrink).not.toThrow()
  vi.restoreAllMocks()
})

it('draws the lines of letters, but none that is wider than the page', () => {
  const canvas = Object.assign(document.createElement('canvas'), { width: 100, height: 100 })
  const context = canvas.getContext('2d')!
  limitLetterLines(context)
  const redInTheMiddle = () => context.getImageData(50, 50, 1, 1).data[0]
  context.strokeStyle = 'red'
  context.font = '80px sans-serif'
  // The limit is width plus height, here 200. The first line is far above it and leaves the canvas
  // empty, where red reads 0; the second, of 90, is below it and covers the middle.
  context.lineWidth = 99_999
  context.strokeText('M', 10, 80)
  expect(redInTheMiddle()).toBe(0)
  context.lineWidth = 90
  context.strokeText('M', 10, 80)
  expect(redInTheMiddle()).toBe(255)
})
