import type { PDFPage } from '@cantoo/pdf-lib'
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
  let time = 0
  vi.spyOn(Date, 'now').mockImplementation(() => (time += 1000))
  const canvas = new PageCanvases().create(612, 792)
  const task = page.render({ canvas, viewport: page.getViewport({ scale: 1 }) })
  let turns = 0
  task.onContinue = (goOn: () => void) => {
    turns += 1
    goOn()
  }
  await task.promise
  vi.restoreAllMocks()
  await opening.destroy()
  expect(turns).toBeGreaterThan(3)
})

it('ends a pattern that repeats its tile for ever, and lets the next one be drawn', async () => {
  const factory = new LimitedCanvasFactory()
  const tile = factory.create(1, 1).canvas!
  const drawForEver = () => {
    const { context } = factory.create(1, 1)
    for (;;) context!.drawImage(tile, 0, 0)
  }
  expect(drawForEver).toThrow(EndlessDrawingError)
  await Promise.resolve()
  factory.create(1, 1).context!.drawImage(tile, 0, 0)
})

it('draws the lines of letters, but none that is wider than the page', () => {
  const canvas = Object.assign(document.createElement('canvas'), { width: 100, height: 100 })
  const context = canvas.getContext('2d')!
  limitLetterLines(context)
  const redInTheMiddle = () => context.getImageData(50, 50, 1, 1).data[0]
  context.strokeStyle = 'red'
  context.font = '80px sans-serif'
  context.lineWidth = 99_999
  context.strokeText('M', 10, 80)
  expect(redInTheMiddle()).toBe(0)
  context.lineWidth = 90
  context.strokeText('M', 10, 80)
  expect(redInTheMiddle()).toBe(255)
})
