/*
 * Checks how large a text may be in a shape of a given size, and that its measured height and
 * written XML follow from that size. Sizes are in pt and shapes in px, and the texts have no items
 * below them.
 */
import { expect, it } from 'vitest'
import { makeElement } from '../../xml/make-element.ts'
import { headingOf, writeText } from './diagram-text.ts'
import { fitTogether, heightOf } from './fit-diagram-text.ts'

const textOf = (words: string, size: number) => {
  const run = { text: words, font: 'Arial', isBold: false, size }
  const paragraph = { written: makeElement('a:p'), runs: [run] }
  return headingOf({ paragraphs: [paragraph], points: [], shapes: [] })
}

it('keeps the size that an author chose where its lines need all of their shape', () => {
  const text = textOf('Many words in a row. '.repeat(8), 20)
  // The measured height includes the free strips above and below. At the author's own size these
  // may be used up, about 8 px in all, so 7 px less still fits and 9 px less doesn't.
  const needed = heightOf(text, 20, 300)
  const sizeIn = (height: number) => fitTogether([{ text, width: 300, height }])[0]
  // The shape would keep 4 px free above the text, and as much below.
  expect(sizeIn(needed - 7)).toBeGreaterThanOrEqual(20)
  expect(sizeIn(needed - 9)).toBeLessThan(20)
})

it.each(['vert', 'eaVert'])(
  'has the lines of a text run along the height of its shape (%s)',
  direction => {
    const text = { ...textOf('Internationalization', 30), direction }
    const [high, low] = fitTogether([{ text, width: 60, height: 400 }]).concat(
      fitTogether([{ text, width: 400, height: 60 }]),
    )
    expect(high).toBeGreaterThanOrEqual(30)
    expect(low).toBeLessThan(15)
  },
)

it('gives small letters as much less height as they are smaller', () => {
  const heightIn = (size: number) => heightOf(textOf('Few words', size), size, 300)
  expect(heightIn(8)).toBeCloseTo(heightIn(24) / 3)
})

it('writes a text of more runs than a function takes arguments', () => {
  const run = { text: 'a', font: 'Arial', isBold: false, size: undefined }
  // Spreading this many runs into one call, as in Math.max, would throw a RangeError.
  const paragraph = { written: makeElement('a:p'), runs: new Array(200_000).fill(run) }
  const text = headingOf({ paragraphs: [paragraph], points: [], shapes: [] })
  const [size] = fitTogether([{ text, width: 300, height: 100 }])
  expect(writeText(text, size!).children).toHaveLength(2)
})
