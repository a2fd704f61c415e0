import { expect, it } from 'vitest'
import { thinCategories } from './thin-categories.ts'

const count = 100_000
const places = Array.from({ length: count }, (_, at) => at)

it('keeps the highest and the lowest points of long series', () => {
  const quiet = places.map(at => at % 2)
  const steep = places.map(at => (at === 12_345 ? 900 : at === 67_890 ? -900 : null))
  const kept = thinCategories(places, [quiet, steep], 20_000)
  expect(kept).toEqual(expect.arrayContaining([12_345, 67_890]))
  expect(kept.length).toBeLessThanOrEqual(10_000)
  expect(kept).toEqual([...new Set(kept)].sort((a, b) => a - b))
})

it('leaves series alone that can be drawn whole', () => {
  const few = places.slice(0, 20_000)
  expect(thinCategories(few, [few], 20_000)).toBe(few)
})
