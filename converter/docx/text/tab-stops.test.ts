/*
 * Checks which default tab stops are written out across the width of the text.
 */
import { expect, it } from 'vitest'
import { ParagraphContent } from './paragraph-content.ts'
import { tabStopsFor } from './tab-stops.ts'

const placesOf = (step: number, width: number) =>
  tabStopsFor({}, new ParagraphContent(), step, { width, depth: 0, isBody: true }).map(
    ({ pos }) => pos,
  )

// At 4 px over 2000 px the stride grows to 4 * ceil(500 / 64) = 32 px, which leaves 62 stops.
it('writes out the default stops, and of very close ones a few that lie among them', () => {
  expect(placesOf(48, 200)).toEqual([48, 96, 144, 192])
  const places = placesOf(4, 2000)
  expect(places.length).toBeLessThan(70)
  expect(places.every(place => place % 4 === 0)).toBe(true)
})
