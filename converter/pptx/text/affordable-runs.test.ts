/*
 * Checks how far the budget of a page reaches for long texts in shapes. Texts of many letters,
 * lines, runs or fonts go through the whole conversion, and what is left of them is counted. Where
 * an exact count would depend on the costs of layout, the tests only set wide bounds.
 */
import { expect, it } from 'vitest'
import { markedSize } from '../../fonts/size-mark.ts'
import { convertDeck, nodesOfType, place, shape, textOf } from '../testing/convert-deck.ts'

const run = (text: string, look = '') => `<a:r><a:rPr ${look}/><a:t>${text}</a:t></a:r>`
const paragraph = (content: string) => `<a:p>${content}</a:p>`

/** The lines and letters that are left of a text in a box of that width. */
function shownOf(text: string, width = 900) {
  // Sums over all objects of the slide. A paragraph counts as one line and each break as another;
  // lines that come from wrapping aren't counted.
  const { objects } = convertDeck({ slides: [shape(place(0, 0, width, 500), text)] })
  const types = ['text', 'hard_break', 'paragraph'] as const
  const [texts, breaks, paragraphs] = types.map(type =>
    objects().reduce((sum, object) => sum + nodesOfType(object, type).length, 0),
  )
  const letters = objects().reduce((sum, object) => sum + textOf(object).length, 0)
  return { texts: texts!, lines: breaks! + paragraphs!, letters }
}

it('shows a long text whole where its lines are wide', () => {
  expect(shownOf(paragraph(run('x'.repeat(20_000)))).letters).toBe(20_000)
})

// The first case has the same 20,000 letters that are shown whole at 900 px. At 30 px they take
// far more lines, and these use up the budget.
it.each([
  ['narrow lines', paragraph(run('x'.repeat(20_000))), 30, 'letters', 2000, 8000],
  ['breaks', paragraph('<a:br/>'.repeat(20_000)), 900, 'lines', 2000, 8000],
  ['empty paragraphs', paragraph(run('x')) + '<a:p/>'.repeat(20_000), 900, 'lines', 2000, 8000],
  ['short runs', paragraph(run('x').repeat(20_000)), 900, 'texts', 2000, 8000],
] as const)(
  'shows as many %s as a browser lays out in time',
  (_, text, width, what, least, most) => {
    const count = shownOf(text, width)[what]
    expect(count).toBeGreaterThan(least)
    expect(count).toBeLessThan(most)
  },
)

// Sizes rise from 10 pt by one with each run. In the first box the 200th, 209 pt, is the last that
// is kept, and all later runs take it over. The second box gets as far as the 320th, 329 pt; its
// first 200 sizes are those that the first box used already.
it('keeps to the fonts that came before where a text has too many, as each has to be measured', () => {
  const sized = (size: number) => run('x', `sz="${size * 100}"`)
  const sizes = Array.from({ length: 500 }, (_, at) => 10 + at)
  const text = paragraph(sizes.map(sized).join(''))
  const { objects } = convertDeck({ slides: [shape(place(0, 0, 9000, 500), text).repeat(2)] })
  const found = objects().map(object =>
    nodesOfType(object, 'text').map(({ marks }) => markedSize(marks)),
  )
  expect(found[0]!.slice(198)).toEqual([208, ...Array(301).fill(209)])
  // Another box is laid out apart.
  expect(found[1]!.slice(318)).toEqual([328, ...Array(181).fill(329)])
})

// The letters are Latin, but the East Asian typeface is part of what tells fonts apart, so each
// run asks for another one. The last run then gets the 10 pt of the latest known look instead of
// its own 50 pt.
it('has no room for another size after too many fonts for Chinese letters', () => {
  const runs = Array.from({ length: 200 }, (_, at) => {
    return `<a:r><a:rPr sz="1000"><a:ea typeface="Font ${at}"/></a:rPr><a:t>x</a:t></a:r>`
  })
  const text = paragraph(runs.join('') + run('x', 'sz="5000"'))
  const { objects } = convertDeck({ slides: [shape(place(0, 0, 9000, 500), text)] })
  expect(markedSize(nodesOfType(objects()[0]!, 'text').at(-1)!.marks)).toBe(10)
})
