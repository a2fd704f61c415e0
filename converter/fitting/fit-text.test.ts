/*
 * Checks what gives way in a text when `fitText` applies its usual rules for boxes. Paragraphs are
 * built, scaled and laid out by the real measuring code, and the outcome is read as the share of
 * size that letters keep and whether lines moved closer. Widths are mostly shares of a measured
 * word or title, so the cases sit just inside or outside a rule's limit whatever font the device
 * measures with. A result of 1 means that no rule made the letters smaller.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from '../document-json.ts'
import { layOutText, widestWord } from '../measuring/lay-out-text.ts'
import { engineLook } from '../measuring/usual-look.ts'
import { fitText } from './fit-text.ts'
import type { BoxFit, TextRoom, Tightness } from './fittable-text.ts'
import { scaleLetters } from './scale-letters.ts'
import { setText } from './set-text.ts'

const paragraph = (text: string, lineHeight = 1): NodeJson => ({
  type: 'paragraph',
  attrs: { lineHeight },
  // In each of them, a line is 29 px high.
  content: text.split('\n').flatMap((line, at): NodeJson[] => {
    const words: NodeJson = { type: 'text', text: line, marks: [{ _: 'font_size', value: 18 }] }
    return at > 0 ? [{ type: 'hard_break' }, words] : [words]
  }),
})

interface Box extends TextRoom {
  readonly width: number
  readonly fit?: BoxFit
  readonly hasStandIn?: boolean
  readonly hasUnknownFont?: boolean
}

/** How a text ends up, whose lines can be a px closer each. */
function tighten(
  paragraphs: readonly NodeJson[],
  { width, fit = 'unsaid', hasStandIn = true, hasUnknownFont = false, ...room }: Box,
): { readonly letters: number; readonly hasCloseLines: boolean } {
  const { letters, hasCloseLines } = fitText(
    {
      fit,
      hasStandIn,
      hasUnknownFont,
      // Letters are scaled before the lines are broken, so smaller ones can end in fewer lines.
      // Tracking and line height have no effect here, as the rules for boxes give neither.
      set: tightness => {
        const set = setText(scaleLetters(paragraphs, tightness.letters, engineLook), width)
        // One px for each line: ten lines of 29 px go from 290 px to 280 px.
        const closer = tightness.hasCloseLines ? set.lines.length : 0
        return { ...set, ...tightness, height: set.height - closer }
      },
    },
    room,
  )
  return { letters, hasCloseLines }
}

// With 300 sizes the text is over the limit of 100 and is returned after being set once. With 3
// sizes the same words shrink, so it is the number of sizes that counts, not the length.
it('leaves a text alone that would take forever to measure, with hundreds of sizes', () => {
  const text = (sizes: number): NodeJson[] => [
    {
      type: 'paragraph',
      content: Array.from({ length: 300 }, (_, at) => ({
        type: 'text',
        text: 'Word ',
        marks: [{ _: 'font_size', value: 10 + (at % sizes) }],
      })),
    },
  ]
  const box = { width: 300, height: 100, fit: 'shrinks' } as const
  expect(tighten(text(300), box)).toEqual({ letters: 1, hasCloseLines: false })
  expect(tighten(text(3), box).letters).toBeLessThan(1)
})

/**
 * px, so high that no text here is too high for its box: only widths can make letters smaller.
 */
const high = 1000
/**
 * Without a limit to its width a text stays in one line, which gives its natural width.
 */
const widthOf = (text: string) =>
  layOutText([paragraph(text)], Number.POSITIVE_INFINITY).lines[0]!.width

const title = 'The people of the town had not seen it'
const long = [title, title, title].join(' ')

it.each([
  // The word needs 90 %, or 86 %.
  ['keeps a word whole that another font makes too wide', 'Everywhere', 0.9, true],
  ['breaks a word that its author saw broken', 'Everywhere', 0.86, false],
  ['keeps the last word of a title in its line', title, 0.97, true],
  ['leaves a title in two lines that had them', title, 0.94, false],
])('%s', (_, text, share, isSmaller) => {
  const word = widestWord([paragraph(text)])
  // A title is measured as a whole line, a single word as the rule for whole words measures it.
  const width = share * (text === title ? widthOf(title) : word)
  const { letters } = tighten([paragraph(text)], { width, height: high })
  expect(letters < 1).toBe(isSmaller)
  // Letters shrink in steps of 0.01 and stop at the first that is enough, so they end close to the
  // share of the width. Where the limit, 0.88 for words and 0.96 for titles, isn't enough, they
  // stay at 1.
  expect(letters).toBeGreaterThan(share - 0.02)
  expect(tighten([paragraph(text)], { width, height: high, hasStandIn: false }).letters).toBe(1)
})

it.each([
  [0.9, true],
  [0.85, false],
])(
  'keeps the letters before a sign together where %d of their width was enough',
  (share, isKept) => {
    // Only the part before the sign is measured. At 0.9 it fits within the limit of 0.88; at 0.85
    // it would need less than that, so nothing shrinks.
    const width = share * widestWord([paragraph('Everywhere')])
    const { letters } = tighten([paragraph('Everywhere/Everyone')], { width, height: high })
    expect(letters < 1).toBe(isKept)
    expect(letters).toBeGreaterThan(0.88)
  },
)

it('keeps a paragraph in one line whose lines would cover each other', () => {
  const width = 0.9 * widthOf(title)
  // The second paragraph keeps this from counting as a title, whose rules would apply as well.
  // Lines at 0.55 of their height are below the 0.6 that can be read, those at 0.65 aren't.
  const lettersAt = (lineHeight: number) =>
    tighten([paragraph(title, lineHeight), paragraph('a')], { width, height: high }).letters
  expect(lettersAt(0.55)).toBeLessThan(0.91)
  expect(lettersAt(0.65)).toBe(1)
})

it.each([
  // 10 lines, which are 290 px high, and 280 px when they are closer
  [287, false],
  [278, true],
  // More than 4 px would be missing all the same.
  [270, false],
])('sets lines closer where that is enough for a box of %i px', (height, isCloser) => {
  const lines = Array.from({ length: 10 }, () => paragraph('a'))
  // A box may be exceeded by 4 px: 290 is within 287 + 4, 280 is within 278 + 4, but not within
  // 270 + 4.
  const box = { width: 400, height, hasStandIn: false }
  expect(tighten(lines, box)).toEqual({ letters: 1, hasCloseLines: isCloser })
})

it.each<[string, Partial<Box>, number, boolean]>([
  ['a text that fits its box in another font', { fit: 'fits' }, 0.9, true],
  ['a text that never fitted', { fit: 'fits' }, 0.84, false],
  ['a text whose box may have been too low', { fit: 'unsaid' }, 0.9, false],
  ['a text that fits its box, in its own font', { fit: 'fits', hasStandIn: false }, 0.985, true],
  ['a text too long for that', { fit: 'fits', hasStandIn: false }, 0.96, false],
  ['the row of a table, which grows', { fit: 'grows' }, 0.9, false],
])('draws no line more than its author saw: %s', (_, box, share, isSmaller) => {
  // Of two lines, the first is too long.
  const text = [paragraph(title), paragraph('a')]
  // Three lines are 87 px high, more than 60 and half a line, 74.5. Two are 58 px and fit. At 75
  // px the limit is 89.5, so three lines may stay.
  const { letters } = tighten(text, { width: share * widthOf(title), height: 60, ...box })
  expect(letters < 1).toBe(isSmaller)
  // Half of the third line is in the box.
  const higher = { width: share * widthOf(title), height: 75, ...box }
  expect(tighten(text, higher).letters).toBe(1)
})

it.each<[string, Partial<Box>, boolean]>([
  ['one that nobody had to shrink, where two lines are too high', { fit: 'shrinks' }, true],
  ['one with room for two lines', { fit: 'shrinks', height: 60 }, false],
  ['one in its own font', { fit: 'shrinks', hasStandIn: false }, false],
])('keeps a title in one line: %s', (_, box, isSmaller) => {
  const width = 0.9 * widthOf(title)
  // Two lines are 58 px, over 52 + 4, but 56 px when closer, which is just enough. The rule for
  // titles has to come before the one for closer lines, or the letters would stay as they are.
  const { letters, hasCloseLines } = tighten([paragraph(title)], { width, height: 52, ...box })
  // Closer lines would do for a box that is as high as that, but nobody saw two.
  expect(letters > 0.88 && letters < 0.91 && !hasCloseLines).toBe(isSmaller)
})

it('has a label in its box whose font was narrower than any that is known', () => {
  const label = [paragraph('Design of the experiment')]
  const box = { width: 200, height: 30 }
  expect(tighten(label, box).letters).toBe(1)
  const { letters } = tighten(label, { ...box, hasUnknownFont: true })
  expect(letters).toBeGreaterThan(0.6)
  expect(letters).toBeLessThan(0.88)
})

it('leaves a text of many letters as large as it is', () => {
  // Its last words take a third line, which isn't in the box.
  const lettersOf = (line: string) =>
    tighten([paragraph(`${line} ${line}`)], { width: 0.96 * widthOf(line), height: 58 }).letters
  // Two titles and a space are 77 letters, which still count as a label. Four are 155, over the
  // 150 of a label, so their third line is left.
  expect(lettersOf(title)).toBeLessThan(1)
  expect(lettersOf(`${title} ${title}`)).toBe(1)
})

it('shrinks a text that is to fit its box as far as that takes, but never beyond reading', () => {
  const lettersIn = (height: number) =>
    tighten([paragraph(long)], { width: 400, height, fit: 'shrinks', hasStandIn: false }).letters
  expect(lettersIn(120)).toBe(1)
  expect(lettersIn(60)).toBeGreaterThan(0.6)
  expect(lettersIn(60)).toBeLessThan(0.8)
  // Even the limit isn't enough for 2 px, but this rule gives all it has anyway.
  expect(lettersIn(2)).toBe(0.3)
})

it('shrinks the fractions of a formula with its letters', () => {
  const fraction: NodeJson = {
    type: 'equation',
    attrs: {
      text: 'a/b',
      width: 20,
      height: 60,
      depth: 40,
      lines: 'M0 -10L20 -10',
      lineWidth: 2,
      texts: [{ text: 'a', x: 4, y: -20, size: 30 }],
    },
  }
  const formula: NodeJson = { type: 'paragraph', content: [fraction] }
  expect(tighten([formula], { width: 400, height: 80, fit: 'shrinks' }).letters).toBeCloseTo(0.8, 1)
  // Scaled directly, every length is halved, also those inside the path, while the text and the
  // path's commands stay.
  const [smaller] = scaleLetters([formula], 0.5, engineLook)
  expect(smaller!.content![0]!.attrs).toEqual({
    text: 'a/b',
    width: 10,
    height: 30,
    depth: 20,
    lines: 'M0 -5L10 -5',
    lineWidth: 1,
    texts: [{ text: 'a', x: 2, y: -10, size: 15 }],
  })
})

it('keeps the last line on the page, unless it left that for its author, too', () => {
  const lettersOn = (heightOnPage: number) =>
    tighten([paragraph('a\nb\nc\nd')], { width: 400, height: 50, heightOnPage, hasStandIn: false })
      .letters
  // Four lines of 29 px are just 116 px. For 92 px they shrink, by no more than to 0.8; 80 px
  // would take more, so they keep their size.
  expect(lettersOn(116)).toBe(1)
  expect(lettersOn(92)).toBeLessThan(0.88)
  expect(lettersOn(80)).toBe(1)
})

it('finds the size of a title with few others, as browsers take long for each', () => {
  const sizes = new Set<number>()
  const width = 0.93 * widthOf('Everywhere')
  // Notes each size that is really set. The guess from the line's width lands next to the answer,
  // where halving the 12 possible steps would try more sizes.
  const set = ({ letters }: Tightness) => {
    sizes.add(letters)
    return setText(scaleLetters([paragraph('Everywhere')], letters, engineLook), width)
  }
  const { lines } = fitText({ fit: 'unsaid', hasStandIn: true, set }, { height: high })
  expect(lines).toHaveLength(1)
  // As it is, what fits, and what is a little too large
  expect(sizes.size).toBe(3)
})
