import { expect, it } from 'vitest'
import { hasFont } from '#common/fonts/has-font.ts'
import { measuringContext } from '#common/measuring-context.ts'
import { leastSeen, ofStandIns, ofTitles, readFrom, wholeFrom } from './fitting-rules.ts'

/* What the table's numbers were read from, small enough to be seen. */

const titles = [
  'Results of the second quarter',
  'What we learned from our customers',
  'Next steps and responsibilities',
  'Predicted differences in months of learning',
  'How to reach us',
  'Agenda for Wednesday, 14 October',
  'Risks, costs and benefits of moving to the new office',
  'Thank you for your attention!',
  'Frequently asked questions',
  'Population by age and region, 1990 to 2020',
]

const context = measuringContext()!

function widthIn(font: string, text: string): number {
  context.font = `100px "${font}"`
  return context.measureText(text).width
}

it.each([
  ['Carlito', 'Liberation Sans'],
  ['Caladea', 'Liberation Serif'],
  ['P052', 'Liberation Serif'],
  ['URW Bookman', 'Liberation Serif'],
  ['DejaVu Sans', 'Liberation Sans'],
])('has words and titles in %s hardly wider in the font that stands in', (own, standIn) => {
  // Only on devices that have both.
  if (![own, standIn].every(name => hasFont(name))) return
  const all = titles.join(' ')
  const scale = widthIn(own, all) / widthIn(standIn, all)
  /** what the letters would have to shrink to */
  const shareOf = (text: string) => widthIn(own, text) / (scale * widthIn(standIn, text))
  const words = all.split(' ').filter(word => word.length > 4)
  expect(Math.min(...words.map(shareOf))).toBeGreaterThan(ofStandIns)
  const whole = titles.filter(title => shareOf(title) >= ofTitles)
  expect(whole.length).toBeGreaterThanOrEqual(0.8 * titles.length)
})

it('knows which part of a line its letters need', () => {
  context.font = '100px Arial'
  const { fontBoundingBoxAscent: baseline, fontBoundingBoxDescent } = context.measureText('x')
  const height = baseline + fontBoundingBoxDescent
  const topOf = (letter: string) =>
    (baseline - context.measureText(letter).actualBoundingBoxAscent) / height
  const end = (baseline + context.measureText('p').actualBoundingBoxDescent) / height
  // The tips of tall letters say nothing,
  expect(leastSeen).toBeGreaterThan(topOf('l'))
  expect(leastSeen).toBeLessThan(topOf('x'))
  // the upper half of small ones is enough to read them,
  expect(readFrom).toBeCloseTo((topOf('x') + baseline / height) / 2, 1)
  // and half of what hangs below the others is all that anybody looks for.
  expect(wholeFrom).toBeCloseTo((baseline / height + end) / 2, 1)
})
