/*
 * Converts one-slide decks of blue boxes and checks the places that come out, as left, top, width
 * and height.
 */
import { expect, it } from 'vitest'
import { convertDeck, place, shape } from '../testing/convert-deck.ts'

const box = (left: number, top: number, opacity = 100_000) =>
  shape(
    `${place(left, top, 50, 20)}<a:prstGeom prst="rect"/><a:solidFill><a:srgbClr val="0000FF"><a:alpha val="${opacity}"/></a:srgbClr></a:solidFill>`,
  )

it('has boxes that touch reach under each other, but not those that are seen through', () => {
  const placesOf = (...slide: string[]) =>
    convertDeck({ slides: [slide.join('')] })
      .objects()
      .map(({ attrs }) => Object.values(attrs!.transform as object))
  // The first box's right edge meets the second's left at 50, so its width grows to 51; later
  // boxes never grow towards earlier ones.
  expect(placesOf(box(0, 0), box(50, 0), box(50, 20), box(200, 0))).toEqual([
    [0, 0, 51, 20],
    [50, 0, 50, 21],
    [50, 20, 50, 20],
    [200, 0, 50, 20],
  ])
  expect(placesOf(box(0, 0, 50_000), box(50, 0))[0]).toEqual([0, 0, 50, 20])
})
