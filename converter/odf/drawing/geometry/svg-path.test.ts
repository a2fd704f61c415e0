/*
 * Checks the points that `readSvgPath` finds in short outlines whose numbers, mirrored curves or
 * arc flags are easily misread.
 */
import { expect, it } from 'vitest'
import { readSvgPath } from './svg-path.ts'

it('reads numbers with exponents, however these are written', () => {
  const ends = readSvgPath('M0 0L1E2 5e1').map(segment => 'to' in segment && segment.to)
  expect(ends).toEqual([
    { x: 0, y: 0 },
    { x: 100, y: 50 },
  ])
})

it('mirrors only a control point of the same kind of curve', () => {
  const controls = (outline: string) => {
    const last = readSvgPath(outline).at(-1)!
    return 'first' in last && [last.first, last.second]
  }
  const here = { x: 30, y: 0 }
  expect(controls('M0 0C0 30 30 30 30 0T60 0')).toEqual([here, { x: 40, y: 0 }])
  expect(controls('M0 0Q15 30 30 0S60 30 60 0')).toEqual([here, { x: 60, y: 30 }])
  // 15,30 mirrored at 30,0 is 45,-30; these points lie two thirds of the way there from 30,0 and
  // from 60,0.
  expect(controls('M0 0Q15 30 30 0T60 0')).toEqual([
    { x: 40, y: -20 },
    { x: 50, y: -20 },
  ])
})

it('tells the flags of an arc from the numbers that follow at once', () => {
  // The operands are 1, 1 and 0, the flags 0 and 1, then 10 and 10.
  const ends = readSvgPath('M0 0a1 1 0 0110 10').map(segment => 'to' in segment && segment.to)
  expect(ends).toEqual([
    { x: 0, y: 0 },
    { x: 10, y: 10 },
  ])
})
