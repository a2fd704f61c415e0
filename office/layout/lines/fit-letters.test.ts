/*
 * Compares drawn texts with the widths and sizes that letter fitting should give them. Most tests
 * draw a paragraph through a whole view and read its first line, while those of `evenOutCapitals`
 * hand it texts with made-up spacings, so that the sums can be followed by hand.
 */
import { beforeAll, expect, it } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import '#common/fonts/all-letters.ts'
import { provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import { toCanvasTextStyle } from '#common/text/measuring/canvas-text-style.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { openView } from '#office/view/testing/test-view.ts'
import { evenOutCapitals, type FittedText } from './fit-letters.ts'
import { linePlugins, linesDocument, linesOf, text as textOf } from './testing/line-view.ts'

beforeAll(provideFittedFonts)

function draw(text: string, marks: readonly object[]): HTMLElement {
  const doc = linesDocument([{ type: 'paragraph', content: [textOf(text, ...marks)] }])
  const view = openView({ doc, plugins: linePlugins })
  view.flush()
  return linesOf(view)[0]!.querySelector('.orli-o-doc-pm-text')!
}

/**
 * A range around the contents gives the width of the letters as drawn, with their spacing.
 */
function widthOf(text: string, ...marks: readonly object[]): number {
  const range = document.createRange()
  range.selectNodeContents(draw(text, marks))
  return range.getBoundingClientRect().width
}

itInTestFonts.each([
  ['mill', 1538],
  ['trot TROT', 4239],
  ['mille\u0301', 2188],
])('draws "%s" as wide as in its own font, which this machine lacks', (text, width) => {
  // In Century Gothic, m is nearly five times as wide as l.
  const marks = [
    { _: 'font_family', value: 'Century Gothic' },
    { _: 'font_size', value: 75 },
  ]
  // Widths are in thousandths of the font size. As 75 pt are 100 px, 1538 stands for 153.8 px, and
  // the result may be off by less than half a pixel.
  expect(widthOf(text, ...marks)).toBeCloseTo(width / 10, 0)
})

it('has the spaces take the room between letters that are written in one stroke', () => {
  const text = '\u0646\u0635 \u0646\u0635'
  const spacing = { _: 'letter_spacing', value: 7.5 }
  // 7.5 pt are 10 px, and the text has five characters with its space, which makes 50 px. The
  // joined letters can't be parted, so the space has to take it all.
  expect(widthOf(text, spacing) - widthOf(text)).toBeCloseTo(50, 0)
})

itInTestFonts('draws letters smaller that would touch otherwise', () => {
  const marks = [
    { _: 'font_family', value: 'Century Gothic', fit: 'apart' },
    { _: 'font_size', value: 75 },
    { _: 'strong' },
  ]
  expect(widthOf('COMMITTEE', ...marks)).toBeCloseTo(558, 0)
  // Letters that were only pushed together would need a tighter spacing than this.
  expect(Number.parseFloat(draw('COMMITTEE', marks).style.letterSpacing)).toBeGreaterThan(-2.5)
})

it('has numbers, single capitals and small letters keep their size, and all titles the same one', () => {
  const marks = [{ _: 'font_family', value: 'Century Gothic' }, { _: 'strong' }]
  // `fitLetters` sets a font size only where it changes it, so an empty string means that the
  // letters keep theirs.
  const sizeOf = (text: string) => draw(text, marks).style.fontSize
  expect(['1', '888', 'M', 'XVIII', 'mm', 'The NATO'].map(sizeOf)).toEqual(Array(6).fill(''))
  expect(sizeOf('COMMITTEE')).not.toBe('')
  // The size must not depend on which letters a title has, or titles below each other would look
  // uneven.
  expect(sizeOf('MILL 1')).toBe(sizeOf('COMMITTEE'))
  expect(['ПЛАН РАБОТ', 'НА 2027 ГОД', 'СТАНДАРТ ISO'].map(sizeOf)).toEqual(Array(3).fill(''))
})

it('keeps words apart from the points of a blank, which stand evenly', () => {
  const doc = linesDocument([
    { type: 'paragraph', content: [textOf('Name: ………', { _: 'font_family', value: 'Segoe UI' })] },
  ])
  const view = openView({ doc, plugins: linePlugins })
  view.flush()
  const pieces = linesOf(view)[0]!.querySelectorAll<HTMLElement>('.orli-o-doc-pm-text')
  // The name and the points are drawn as separate elements, so each can have a spacing of its own.
  const [name, points] = [...pieces].map(({ style }) => Number.parseFloat(style.letterSpacing))
  expect(Math.abs(name!)).toBeLessThan(0.5)
  expect(Math.abs(points!)).toBeLessThan(0.1)
})

const fitted = (text: string, px: number, letters: number): FittedText => ({
  text,
  style: toCanvasTextStyle({ fontFamily: 'Century Gothic', fontSize: px }),
  element: document.createElement('span'),
  spacing: { letters, words: 1 },
})

/**
 * `evenOutCapitals` writes to the elements and returns nothing. Those it leaves alone have empty
 * styles, as `fitted` sets none.
 */
const spacingsOf = (texts: readonly FittedText[]) => {
  evenOutCapitals(texts)
  return texts.map(({ element: { style } }) => [style.letterSpacing, style.wordSpacing])
}

it('has small capitals and the larger ones between them share what is missing of their width', () => {
  // The space in "ENT " doesn't count as a letter, so the sum is 3.8 - 3 × 0.4 + 4. Word spacing
  // makes up for the change of the letters: for the first text, 1 + 3.8 - 1.5 is 3.3.
  const texts = [fitted('C', 20, 3.8), fitted('ENT ', 16, -0.4), fitted('G', 20, 4)]
  // 6.6 px for 88 px of letters: each has 0.075 of its size, and spaces are as wide as before.
  expect(spacingsOf(texts)).toEqual([
    ['1.5px', '3.3px'],
    ['1.2px', '-0.6px'],
    ['1.5px', '3.5px'],
  ])
})

it('leaves other texts side by side as they are', () => {
  const none = ['', '']
  // Small letters rule out the first pair. In the second, 10 to 20 is too far from the ratio of
  // small capitals, unlike the 16 to 20 above.
  expect(spacingsOf([fitted('C', 20, 4), fitted('ent', 16, -0.5)])).toEqual([none, none])
  expect(spacingsOf([fitted('C', 20, 4), fitted('ENT', 10, -0.5)])).toEqual([none, none])
  const inOneStroke = '\u0646\u0635'
  // Arabic letters have no capitals, and spacing could tear their strokes apart.
  expect(spacingsOf([fitted(inOneStroke, 20, 0), fitted('16', 16, 1)])).toEqual([none, none])
})

it('leaves capitals as they are where a tab parts them', () => {
  const capitals = (text: string, size: number) =>
    textOf(text, { _: 'font_family', value: 'Century Gothic' }, { _: 'font_size', value: size })
  const spacingOf = (...content: NodeJson[]) => {
    const doc = linesDocument([{ type: 'paragraph', content }])
    const view = openView({ doc, plugins: linePlugins })
    view.flush()
    const first = linesOf(view)[0]!.querySelector<HTMLElement>('.orli-o-doc-pm-text')!
    return first.style.letterSpacing
  }
  // 40 to 50 passes as small capitals and 20 to 50 doesn't, so only `small` can change the spacing
  // of `large`.
  const [large, small, other] = [capitals('C', 50), capitals('ENT', 40), capitals('ENT', 20)]
  const tab = { type: 'tab' }
  expect(spacingOf(large, small)).not.toBe(spacingOf(large, other))
  // Behind a tab, the size of what follows must make no difference to the first text.
  expect(spacingOf(large, tab, small)).toBe(spacingOf(large, tab, other))
})
