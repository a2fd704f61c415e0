/*
 * Runs the thinning and joining functions over long computed series and checks what must survive:
 * extremes, positions, shape and sums. All data follows from a place's index, so each run sees the
 * same values.
 */
import { expect, it } from 'vitest'
import { joinSlices } from './join-slices.ts'
import { thinCategories } from './thin-categories.ts'
import { thinPoints } from './thin-points.ts'

const count = 100_000
const places = Array.from({ length: count }, (_, at) => at)

it('keeps the highest and the lowest points of each of several long series', () => {
  const tall = places.map(at => 1000 * (at % 2))
  const flat = places.map(at => (at === 12_345 ? 9 : at === 67_890 ? -9 : 0))
  // Two series share the 20,000 points, so 10,000 places may stay: four from each of 2,500
  // stretches.
  const kept = thinCategories(places, [tall, flat], 20_000)
  expect(kept).toEqual(expect.arrayContaining([12_345, 67_890]))
  expect(kept.length).toBeLessThanOrEqual(10_000)
  expect(kept).toEqual([...new Set(kept)].sort((a, b) => a - b))
})

it('leaves what happens in the middle of a long series there', () => {
  const late = places.map(at => (at < count / 2 ? 0 : at % 7))
  const kept = thinCategories(places, [late], 5000)
  // Flat stretches give two places like lively ones, so the 1,250 stretches of the first half fill
  // indexes 0 to 2,499.
  expect(kept.findIndex(place => place >= count / 2)).toBe(2500)
})

it('leaves series alone that can be drawn whole', () => {
  const few = places.slice(0, 20_000)
  expect(thinCategories(few, [few], 20_000)).toBe(few)
})

it('keeps the shape of a cloud of points, and those far from it', () => {
  const across = (place: number) => (place === 777 ? 5000 : (place * 7919) % 1000)
  const up = (place: number) => (place * 104_729) % 997
  const kept = thinPoints(places, across, [up], 10_000)
  expect(kept.length).toBeLessThanOrEqual(10_000)
  // Its 5000 stretches the columns to 50 wide: the others fill the first 20, and it is alone in
  // the last.
  expect(kept).toContain(777)
  const inside = kept.filter(place => up(place) > 250 && up(place) < 750)
  expect(inside.length / kept.length).toBeCloseTo(0.5, 1)
})

it('joins the narrowest of thousands of slices, and keeps the wide ones and the whole', () => {
  const sizes = places.map(at => (at % 10_000 === 5 ? 50_000 : -1))
  const joined = joinSlices(places, sizes)
  expect(joined.size).toBeLessThan(2000)
  expect([joined.get(5), joined.get(90_005)]).toEqual([50_000, 50_000])
  // Negative sizes count by their magnitude: 10 × 50,000 + 99,990 × 1.
  expect([...joined.values()].reduce((sum, size) => sum + size)).toBe(599_990)
})
