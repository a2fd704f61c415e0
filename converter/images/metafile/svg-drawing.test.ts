/*
 * Checks that useDrawing remembers a picture whose drawing failed.
 */
import { expect, it, vi } from 'vitest'
import { SvgDrawing } from './svg-drawing.ts'

it('tries once to read a damaged drawing that another shows over and over', () => {
  const drawing = new SvgDrawing()
  const damaged = {}
  const draw = vi.fn(() => {
    throw new RangeError('The drawing is cut short.')
  })
  expect(() => drawing.useDrawing(damaged, draw)).toThrow(RangeError)
  // The picture was noted as undefined before `draw` threw, so it isn't drawn again.
  expect(drawing.useDrawing(damaged, draw)).toBeUndefined()
  expect(draw).toHaveBeenCalledOnce()
})
