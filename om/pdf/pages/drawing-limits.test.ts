import { expect, it } from 'vitest'
import { EndlessDrawingError, LimitedCanvasFactory } from './drawing-limits.ts'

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
