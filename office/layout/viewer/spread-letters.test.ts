/*
 * Draws paragraphs that differ in their attributes alone and compares how wide the same first
 * letters of their lines come out. Stretching moves letters apart, so a wider range means a
 * stretched line. `drawLines` returns the widths of all paragraphs in one list, in the order
 * drawn, and the tests pick lines from it by index.
 */
import { expect, it } from 'vitest'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { documentJson } from '#office/schema/testing/document-of.ts'
import { openText } from './testing/open-text.ts'

/** Draws the text as a paragraph for each of these, and gives the width of the first letters of a line. */
async function drawLines(text: string, letters: number, ...paragraphs: readonly AttrValues[]) {
  const view = openText({
    doc: documentJson(
      paragraphs.map(attrs => ({
        type: 'paragraph',
        attrs,
        content: text
          .split('\n')
          .flatMap((line, at) => [
            ...(at > 0 ? [{ type: 'hard_break' }] : []),
            { type: 'text', text: line },
          ]),
      })),
    ),
  })
  await view.nextTick()
  const lines = [
    ...view.content.querySelectorAll('.orli-o-doc-pm-page-content-container .orli-o-doc-pm-text'),
  ]
  return lines.map(line => {
    const range = document.createRange()
    // Offsets count UTF-16 units within the first text node, so a Thai letter written with two
    // characters takes two of `letters`.
    range.setStart(line.firstChild!, 0)
    range.setEnd(line.firstChild!, letters)
    return range.getBoundingClientRect().width
  })
}

it('stretches lines between all letters where that is asked for, as Thai has few spaces', async () => {
  const text = 'ที่ประชุมพิจารณาข้อเสนอเรื่องการจัดซื้อรถตู้ '.repeat(8)
  const usual = { textAlign: 'justify' }
  const widths = await drawLines(text, 20, usual, { ...usual, spreadsLetters: true })
  // Both paragraphs break into equally many lines, so the second one starts at half of the list,
  // and the last line of the first is just before it.
  const half = widths.length / 2
  expect(widths[half]).toBeGreaterThan(widths[0]! + 1)
  // Its last line isn't full.
  expect(widths.at(-1)).toBeCloseTo(widths[half - 1]!, 1)
})

it('stretches lines with letters of two characters as far as others', async () => {
  const spread = { textAlign: 'justify', stretchesEnd: true, spreadsLetters: true }
  // Each range covers its whole text, 4 × 2 = 8 characters here and 4 below. With four letters
  // stretched over a full line both times, the widths should agree.
  const [thai] = await drawLines('กำ'.repeat(4), 8, spread)
  const [usual] = await drawLines('abcd', 4, spread)
  expect(thai).toBeCloseTo(usual!, 0)
})

it('stretches Korean lines at their spaces, not inside of brackets', async () => {
  const text = '「보호법」에 따라 팀은 '.repeat(20)
  // The first five characters are the word with its brackets, without a space, so justified and
  // left-aligned text should give the same width.
  const widths = await drawLines(text, 5, { textAlign: 'justify' }, { textAlign: 'left' })
  expect(widths[0]).toBeCloseTo(widths[widths.length / 2]!, 1)
})

it('stretches lines that are broken off, and the last one, where that is asked for', async () => {
  const usual = { textAlign: 'justify' }
  const breaks = { ...usual, stretchesBreaks: true }
  const all = { ...breaks, stretchesEnd: true }
  const widths = await drawLines('to be\nor not', 5, usual, breaks, all)
  const [, end] = widths
  // Two lines for each paragraph: `usual` stretches neither, `breaks` the one before the break,
  // `all` both. A few letters get wider than 300 px only when stretched.
  expect(widths.map(width => width > 300)).toEqual([false, false, true, false, true, true])
  expect(widths[3]).toBeCloseTo(end!, 1)
})

it('leaves a few words before a break together that the line above has no room for', async () => {
  const text = `${'many words '.repeat(8)}\nor not to be`
  const breaks = { textAlign: 'justify', stretchesBreaks: true }
  const widths = await drawLines(text, 9, { textAlign: 'left' }, breaks)
  // Three lines for each paragraph, so 1 and 4 are the few words carried over before the break,
  // left-aligned and justified. Equal widths show that they weren't stretched.
  expect(widths).toHaveLength(6)
  expect(widths[4]).toBeCloseTo(widths[1]!, 1)
})
