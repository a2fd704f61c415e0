/*
 * Checks both the result of `cutTexts` and its cost, by counting the letters that its `split`
 * callback has to read.
 */
import { expect, it } from 'vitest'
import type { InlineItem } from '#common/text/lines/inline-items.ts'
import type { LineResult } from '#common/text/lines/line-results.ts'
import { cutTexts } from './cut-texts.ts'

it('cuts a text over many lines without copying all of it for each', () => {
  const paragraph = document.createElement('p')
  const element = paragraph.appendChild(document.createElement('span'))
  element.textContent = '0123456789'.repeat(1000)
  const item: InlineItem = { type: 'text', text: element.textContent }
  // One line object serves for all 1000 lines. As they share the item, its bounds add up to 0, 10,
  // 20 and so on.
  const line = { inlines: [{ item, text: '0123456789' }] } as unknown as LineResult
  let copied = 0
  const split = (text: Element, offset: number) => {
    const all = text.textContent
    copied += all.length
    const rest = text.cloneNode() as Element
    rest.textContent = all.slice(offset)
    text.textContent = all.slice(0, offset)
    return rest
  }
  cutTexts(paragraph.children, () => item, Array(1000).fill(line), split)
  expect(paragraph.children).toHaveLength(1000)
  expect(new Set(Array.from(paragraph.children, child => child.textContent))).toEqual(
    new Set(['0123456789']),
  )
  // Halving 1000 parts takes ten rounds of at most 10,000 letters each, so 100,000 in all. Cutting
  // line by line would take about five million.
  expect(copied).toBeLessThan(item.text.length * 11)
})
