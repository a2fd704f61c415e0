import { expect, it } from 'vitest'
import { markedSize } from '../../fonts/size-mark.ts'
import { convertDeck, nodesOfType, place, shape, textOf } from '../testing/convert-deck.ts'

const run = (text: string, look = '') => `<a:r><a:rPr ${look}/><a:t>${text}</a:t></a:r>`
const paragraph = (content: string) => `<a:p>${content}</a:p>`

/** The lines and letters that are left of a text in a box of that width. */
function shownOf(text: string, width = 900) {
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

// A browser takes some 0.1 ms for each line, and half as long for each run.
it.each([
  ['narrow lines', paragraph(run('x'.repeat(20_000))), 30, 'letters', 1000, 4000],
  ['large letters', paragraph(run('x'.repeat(900), 'sz="30000"')), 150, 'letters', 50, 400],
  ['breaks', paragraph('<a:br/>'.repeat(20_000)), 900, 'lines', 1000, 2000],
  ['empty paragraphs', paragraph(run('x')) + '<a:p/>'.repeat(20_000), 900, 'lines', 1000, 2500],
  ['short runs', paragraph(run('x').repeat(20_000)), 900, 'texts', 1000, 4000],
] as const)(
  'shows as many %s as a browser lays out in time',
  (_, text, width, what, least, most) => {
    const count = shownOf(text, width)[what]
    expect(count).toBeGreaterThan(least)
    expect(count).toBeLessThan(most)
  },
)

it('keeps to the fonts that came before where a text has too many, as each has to be measured', () => {
  const sized = (size: number) => run('x', `sz="${size * 100}"`)
  const sizes = Array.from({ length: 200 }, (_, at) => 10 + at)
  const text = paragraph(sizes.map(sized).join(''))
  const { objects } = convertDeck({ slides: [shape(place(0, 0, 9000, 500), text).repeat(2)] })
  const found = objects().map(object =>
    nodesOfType(object, 'text').map(({ marks }) => markedSize(marks)),
  )
  expect(found[0]!.slice(148)).toEqual([158, ...Array(51).fill(159)])
  // Another box is laid out apart.
  expect(found[1]!.at(-1)).toBe(209)
})
