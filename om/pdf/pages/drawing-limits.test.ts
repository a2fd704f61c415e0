import { expect, it } from 'vitest'
import { EndlessDrawingError, LimitedCanvasFactory, limitLetterLines } from './drawing-limits.ts'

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
