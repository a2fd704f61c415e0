import { expect, it } from 'vitest'
import { makeElement } from '../../xml/make-element.ts'
import { headingOf } from './diagram-text.ts'
import { fitTogether, heightOf } from './fit-diagram-text.ts'

it('keeps the size that an author chose where its lines are a little too high', () => {
  const run = { text: 'Many words in a row. '.repeat(8), font: 'Arial', isBold: false, size: 20 }
  const paragraph = { written: makeElement('a:p'), runs: [run] }
  const text = headingOf({ paragraphs: [paragraph], points: [], shapes: [] })
  const needed = heightOf(text, 20, 300)
  const sizeIn = (height: number) => fitTogether([{ text, width: 300, height }])[0]
  expect(sizeIn(0.95 * needed)).toBeGreaterThanOrEqual(20)
  expect(sizeIn(0.85 * needed)).toBeLessThan(20)
})
