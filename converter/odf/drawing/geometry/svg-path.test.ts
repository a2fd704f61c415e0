import { expect, it } from 'vitest'
import { readSvgPath } from './svg-path.ts'

it('reads numbers with exponents, however these are written', () => {
  const ends = readSvgPath('M0 0L1E2 5e1').map(segment => 'to' in segment && segment.to)
  expect(ends).toEqual([
    { x: 0, y: 0 },
    { x: 100, y: 50 },
  ])
})
