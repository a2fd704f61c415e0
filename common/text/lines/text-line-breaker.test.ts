/*
 * Breaks paragraphs into lines with `TextLineBreaker` and checks where the lines end, how wide and
 * high they are and what stands on them. Short makers of inline items feed `breakItems`, which
 * creates a new breaker for each call, so no state passes from one case to the next. `wrap` sits
 * on top of it for a single text and counts its room in letters. Widths come from a real canvas,
 * and one case compares them with an element on the page, so the tests need a browser's document.
 */
import { describe, expect, it } from 'vitest'
import { allScripts } from '../characters/all-scripts.ts'
import { canvasMeasures } from '../measuring/canvas-measures.ts'
import { measureTextIn } from '../measuring/text-measures.ts'
import type { InlineItem } from './inline-items.ts'
import type { LineSpaceOption } from './line-results.ts'
import { type LineBreakerOptions, TextLineBreaker } from './text-line-breaker.ts'

const style = { fontFamily: 'monospace', fontSize: 20 }
/**
 * Measured rather than assumed, since the font behind "monospace" differs between systems. As its
 * letters are equally wide, a room can be given as a number of them.
 */
const letter = measureTextIn(canvasMeasures, 'm', style).width
const box = (width: number): InlineItem => ({ type: 'object', size: { width, height: 5 } })
const text = (value: string): InlineItem => ({ type: 'text', text: value })
const tab: InlineItem = { type: 'tab' }
const hardBreak: InlineItem = { type: 'break' }

type Options = Partial<LineBreakerOptions>

/**
 * The given options are spread last, so a case can replace any default, also the style. Unless it
 * says otherwise, a word wider than its line may be cut.
 */
function breakItems(items: InlineItem[], space: LineSpaceOption, options: Options = {}) {
  return TextLineBreaker.create(items, {
    measures: canvasMeasures,
    scripts: allScripts,
    defaultStyle: style,
    overflowWrapType: 'break-word',
    ...options,
  }).breakLines(space)
}

/** Lines of a text in a room of so many letters. */
function wrap(value: string, letters: number, options?: Options): string[] {
  // The hundredth of a pixel keeps rounding from deciding whether a text fits that is exactly as
  // wide as its room.
  const lines = breakItems([text(value)], letters * letter + 0.01, options)
  // A plus sign shows where a line consists of several inlines, which a single text has only when
  // it is split at break opportunities.
  return lines.map(line => line.inlines.map(inline => inline.text).join('+'))
}

describe('a paragraph of text', () => {
  // With `pre-wrap` the space hangs, so "one two " needs 7 letters instead of 8. "internal" needs
  // 8: in a room of 7.9 the usual overhang reaches 7.9 × 1.01 = 7.979 and the word is cut, while
  // 0.05 reaches 8.295 and keeps it whole. In no room at all a line still takes one character, or
  // breaking would never end.
  it.each<[string, number, Options, string[]]>([
    ['one two six', 8, {}, ['one two ', 'six']],
    ['one two six', 7, {}, ['one ', 'two six']],
    ['one two six', 7, { whiteSpaceRule: 'pre-wrap' }, ['one two ', 'six']],
    ['a   b', 1, { whiteSpaceRule: 'pre-wrap' }, ['a   ', 'b']],
    ['to internationalize', 6, {}, ['to ', 'intern', 'ationa', 'lize']],
    ['to internationalize', 6, { overflowWrapType: 'normal' }, ['to ', 'internationalize']],
    ['to internal', 7.9, {}, ['to ', 'interna', 'l']],
    ['to internal', 7.9, { wordOverhang: 0.05 }, ['to ', 'internal']],
    // Less than a hundredth too wide
    ['to internal use', 7.95, { whiteSpaceRule: 'pre-wrap' }, ['to ', 'internal ', 'use']],
    ['abc', 0, {}, ['a', 'b', 'c']],
    ['a\nb\n', 9, {}, ['a\n', 'b\n', '']],
    ['a\nb\n', 9, { suppressEmptyLine: true }, ['a\n', 'b\n']],
    ['a b c', 9, { splitInlinesByBreakOpportunities: true }, ['a +b +c']],
  ])('breaks %j at %d letters, %j', (value, letters, options, lines) => {
    expect(wrap(value, letters, options)).toEqual(lines)
  })

  // The room is given as a text, because marks in a row stand closer than their single widths add
  // up to. A closing mark can't begin a line: unless it may hang, it takes the character before it
  // along to the next one.
  it.each<[string, string, Options, string[]]>([
    ['一二三，四', '一二三', {}, ['一二', '三，四']],
    ['一二三，四', '一二三', { hangingPoints: 'whole' }, ['一二三，', '四']],
    ['一二三）四', '一二三', { hangingPoints: 'whole' }, ['一二三）', '四']],
    ['一二三，四', '一二三', { hangingPoints: 'blank half' }, ['一二', '三，四']],
    // With the blank half of the comma outside
    ['一二，四', '一）（', { hangingPoints: 'blank half' }, ['一二，', '四']],
    // Browsers leave out one of the gaps between two marks.
    ['一。（二）、（三四', '一。（二）、（三', {}, ['一。（二）、（三', '四']],
    ['가나 다라', '가나 다', {}, ['가나 다', '라']],
    ['가나 다라', '가나 다', { keepsKoreanWords: true }, ['가나 ', '다라']],
  ])('breaks %s in the room of %s, %j', (value, room, options, lines) => {
    const { width } = measureTextIn(canvasMeasures, room, style)
    const found = breakItems([text(value)], width + 0.01, options)
    expect(found.map(({ inlines }) => inlines[0]!.text)).toEqual(lines)
  })

  it.each<[string, number, string[]]>([
    ['one two six', 10.6, ['one two six']],
    // Each space would lose more than a quarter.
    ['one two six', 10.4, ['one two ', 'six']],
    // Without its last letter the line is nearly full.
    ['four more word here i', 20.1, ['four more word here ', 'i']],
    ['one two six ten', 10.6, ['one two six ', 'ten']],
  ])(
    'narrows the spaces of %j at %d letters for a word that nearly fits',
    (value, letters, lines) => {
      const options = { narrowsSpaces: true, whiteSpaceRule: 'pre-wrap' } as const
      expect(wrap(value, letters, options)).toEqual(lines)
      // In the shorter texts this cuts "six" after its first letter. The spaces must then be
      // narrowed for a word that arrives in two pieces, with the same lines as before.
      const items = [text(value.slice(0, 9)), text(value.slice(9))]
      const found = breakItems(items, letters * letter, options)
      expect(found.map(({ inlines }) => inlines.map(inline => inline.text).join(''))).toEqual(lines)
      // "one two six" takes 11 letters and lacks 0.4 of one in a room of 10.6. Its two spaces
      // share that, and `narrowedBy` holds the 0.2 for each.
      const lost = letters === 10.6 ? 0.2 * letter : 0
      expect(found[0]!.narrowedBy ?? 0).toBeCloseTo(lost, 1)
    },
  )

  it('narrows the spaces behind the last tab alone', () => {
    const options = { narrowsSpaces: true, defaultTabStopStep: 6 * letter } as const
    // The tab ends at 6 letters, so either line needs 6 + 11 = 17. In 16.6 the two spaces behind
    // the tab give 0.2 each. In 16.4 they would have to give 0.3, which is too much, though four
    // spaces would need only 0.15 each.
    const wordsIn = (before: string, letters: number) =>
      breakItems([text(before), tab, text('one two six')], letters * letter, options)
    expect(wordsIn('a b', 16.6)).toHaveLength(1)
    // Its spaces would make up for what is lacking.
    expect(wordsIn('a b c', 16.4)).toHaveLength(2)
  })

  it('narrows the spaces for a word that lacks no more than its gap to another script', () => {
    // Measured without the gap between the scripts. The room adds 2.5 px of it, and the only space
    // on the line has to give up the other 2.5.
    const { width } = measureTextIn(canvasMeasures, 'ab cd一', style)
    const options = {
      narrowsSpaces: true,
      whiteSpaceRule: 'pre-wrap',
      defaultStyle: { ...style, hasScriptGaps: true },
    } as const
    const lines = breakItems([text('ab cd一二')], width + 2.5, options)
    expect(lines.map(({ inlines }) => inlines[0]!.text)).toEqual(['ab cd一', '二'])
    expect(lines[0]!.narrowedBy).toBeCloseTo(2.5, 1)
  })

  it('ends a line where it is told, and fills it from the lines before', () => {
    const wordsIn = (from: number) => {
      // The key is the offset where a line has to end, behind 312 words of two units each; the
      // value is the offset from which lines may be changed to fill it.
      const lineEnds = new Map([[2 * 312, from]])
      const options = { whiteSpaceRule: 'pre-wrap', lineEnds } as const
      const lines = breakItems([text('a '.repeat(400))], 50.5 * letter, options)
      return lines.slice(0, 13).map(line => (line.to - line.from) / 2)
    }
    // A line has room for 25 words, so 312 make twelve full lines and one of 12 words. Spread over
    // the same 13 lines, that is 24 for each.
    expect(wordsIn(0)).toEqual(Array(13).fill(24))
    // The page before has these lines.
    expect(wordsIn(600)).toEqual([...Array(12).fill(25), 12])
  })

  it('never cuts what a reader sees as one character', () => {
    const family = '👨\u200d👩\u200d👧'
    // The room is practically nothing, so each line shows the smallest part that is kept together:
    // a letter with its accent, joined emoji, or both units of a line break.
    expect(wrap(`e\u0301${family}\r\n`, 0)).toEqual(['e\u0301', family, '\r\n', ''])
    const stacked = `e${'\u0301'.repeat(300)}`
    expect(wrap(stacked + stacked, 0)).toEqual([stacked, stacked])
  })

  // Nothing here measures time. Work that grew with the square of the 200,000 characters would run
  // into the test runner's time limit.
  it('cuts a very long word in time that grows with it', () => {
    const lines = wrap('0123456789'.repeat(20_000), 10)
    expect(lines).toHaveLength(20_000)
    expect(new Set(lines)).toEqual(new Set(['0123456789']))
  })

  // No break opportunity but the forced one counts here, so each line is measured in one go.
  it('is one line in endless room, for each hard break', () => {
    const lines = breakItems([text('one two\nthree four')], Number.POSITIVE_INFINITY)
    expect(lines.map(({ from, to, reason }) => [from, to, reason])).toEqual([
      [0, 8, 'break'],
      [8, 18, 'end'],
    ])
  })
})

describe('lines', () => {
  // Of the 8 px that the box has below its baseline, 3 are spacing. The drawing reaches down 8 px
  // itself, and the spacing is added beneath it: 23 px instead of 20.
  it('keep the space below their letters also below a drawing that reaches lower', () => {
    const low: InlineItem = { type: 'object', size: { width: 5, height: 5, depth: 8 } }
    const lineBox = { height: 20, baseline: 12, spacing: 3 }
    const [line] = breakItems([text('a'), low], 100, { lineBox })
    expect(line!.metrics.height).toBe(12 + 8 + 3)
  })

  it('are as high as a box for letters of their size', () => {
    const lineBox = { height: 30, baseline: 20, size: 7.5 }
    const [line] = breakItems([text('a')], 100, { lineBox })
    expect(line!.metrics.height).toBe(60)
  })

  // A line may end at any of the 40,000 zero width spaces, and whether letters join there depends
  // on those beyond all the marks. Looking through the marks anew each time would take far too
  // long.
  it('take no time over endless marks that letters join across', () => {
    const marks = text(`ا${'\u064b\u200b'.repeat(40_000)}ا`)
    expect(breakItems([marks], 100)).toHaveLength(1)
  })

  // "one tw" fills the 6 letters, but no line may end before "o". So "tw", though already placed,
  // moves on with it.
  it('carry a word of several styles over whole', () => {
    const items = [text('one tw'), text('o'), text(' six')]
    const lines = breakItems(items, 6 * letter + 0.01)
    expect(lines.map(line => line.inlines.map(inline => inline.text))).toEqual([
      ['one '],
      ['tw', 'o', ' '],
      ['six'],
    ])
  })

  it('tell where and why they end', () => {
    // Each item but the text takes one unit, too, so the offsets run to 4. The hard break at the
    // end leaves an empty line behind it.
    const items = [box(60), text(' '), box(60), hardBreak]
    const lines = breakItems(items, 100, { whiteSpaceRule: 'pre-wrap' })
    expect(lines.map(({ from, to, reason }) => [from, to, reason])).toEqual([
      [0, 2, 'overflow'],
      [2, 4, 'break'],
      [4, 4, 'end'],
    ])
  })

  it('end beside a drawing, but not between one and the sign that belongs to it', () => {
    const textsOf = (items: InlineItem[]) =>
      breakItems(items, 100).map(line => line.inlines.map(inline => inline.text).join(''))
    expect(textsOf([text('a'), box(80), text('word')])).toEqual(['a\ufffc', 'word'])
    expect(textsOf([text('a ('), box(70), text(')')])).toEqual(['a ', '(\ufffc)'])
  })

  // The hanging space has used up more than the room, yet the break has to stay on this line.
  it('hold a hard break after spaces that hang over their end', () => {
    const items = [text('abc '), hardBreak, text('d')]
    const lines = breakItems(items, 3 * letter + 0.01, { whiteSpaceRule: 'pre-wrap' })
    expect(lines.map(line => line.inlines.map(inline => inline.text))).toEqual([
      ['abc ', '\n'],
      ['d'],
    ])
  })

  it('are as high as the default style at least, even without anything on them', () => {
    const [empty] = breakItems([], 100)
    const [small] = breakItems([{ type: 'text', text: 'x', style: { fontSize: 5 } }], 100)
    expect(empty).toMatchObject({ from: 0, to: 0, reason: 'end', inlines: [] })
    expect(empty!.metrics.height).toBeGreaterThanOrEqual(20)
    expect(small!.metrics.height).toBe(empty!.metrics.height)
    expect(breakItems([], 100, { suppressEmptyLine: true })).toEqual([])
  })

  it('keep room for what stands at their start', () => {
    // What is filled already counts towards the line's width: 50 px remain, just enough for the
    // first box but not for 20 and 50 with a space between.
    const space = { width: 100, filled: { width: 50, lineBoxAscent: 70 } }
    const [line] = breakItems([box(50)], space)
    expect(line!.metrics.width).toBe(100)
    expect(line!.metrics.lineBoxAscent).toBe(70)
    expect(breakItems([box(20), text(' '), box(50)], space)).toHaveLength(2)
  })
})

// "a Donau" would fit into 7 letters, but its hyphen needs an eighth. Where the word isn't
// divided, the soft hyphen takes no room: all of it fits into 12.
it('divides words at soft hyphens, with room for what is drawn there', () => {
  expect(wrap('a Donau\u00addampfer', 7)).toEqual(['a ', 'Donau\u00ad', 'dampfer'])
  expect(wrap('a Donau\u00addampfer', 8)).toEqual(['a Donau\u00ad', 'dampfer'])
  const [line] = breakItems([text('Donau\u00addampfer')], 8 * letter)
  expect(line!.metrics.width).toBeCloseTo(6 * letter, 1)
  expect(wrap('Donau\u00addampfer', 12)).toHaveLength(1)
})

describe('tabs', () => {
  const widths = (items: InlineItem[], space: LineSpaceOption, options: Options) =>
    breakItems(items, space, options).map(line => line.inlines.map(({ metrics }) => metrics.width))

  it('count from the line box, before the margin', () => {
    // The tab starts at 20, behind the margin, and its stop is at 30, so it is 10 px wide.
    const space = { width: 300, margin: [20, 10] } as const
    const [line] = breakItems([tab, box(10)], space, { defaultTabStopStep: 30 })
    expect(line!.space.total).toBe(270)
    expect(line!.inlines.map(({ metrics }) => metrics.width)).toEqual([10, 10])
  })

  // The tab begins at 50. Before a stop at 200 it leaves room for all of the 40 px behind it
  // (110), half of them (130) or none (150).
  it.each([
    ['right', [[50, 110, 40]]],
    ['center', [[50, 130, 40]]],
    ['left', [[50, 150, 40]]],
  ])('align the text after them: %s', (type, expected) => {
    const tabStops = [{ pos: 200, type }]
    expect(widths([box(50), tab, box(40)], 400, { tabStops })).toEqual(expected)
  })

  // The first tab gets 100 − 20 − 30 = 50 px, the second 200 − 100 − 40 = 60, though the text area
  // ends at 150.
  it('settle when the next tab comes, and reach into the end margin', () => {
    const tabStops = [
      { pos: 100, type: 'right', leader: 'dot' },
      { pos: 200, type: 'right' },
    ]
    const items = [box(20), tab, box(30), tab, box(40)]
    expect(widths(items, { width: 200, margin: [0, 50] }, { tabStops })).toEqual([
      [20, 50, 30, 60, 40],
    ])
    expect(breakItems(items, 300, { tabStops })[0]!.inlines[1]!.displayTabStop).toBe(tabStops[0])
  })

  // The first three take 20 + 10 + 100 = 130 px, up to the first stop, and the last box ends at
  // 140 without any width for its tab. A box of 140 px behind the first 20 would pass both stops,
  // so it moves on with its tab.
  it('leave the text after them the end margin, where their stop is in there', () => {
    const tabStops = [130, 140].map(pos => ({ pos, type: 'right' }))
    const space = { width: 150, margin: [0, 50] } as const
    const sums = [box(20), tab, box(100), tab, box(10)]
    expect(widths(sums, space, { tabStops })).toEqual([[20, 10, 100, 0, 10]])
    expect(widths([box(20), tab, box(140)], space, { tabStops })).toEqual([[20], [0, 140]])
  })

  // The stop lies beyond the line, so the text is aligned to the line's end instead: 100 − 20 − 60
  // = 20. That fills the line, and the second tab gets no width.
  it('hang at the end of a full line', () => {
    const tabStops = [{ pos: 130, type: 'right' }]
    const items = [box(20), tab, box(60), tab]
    expect(widths(items, 100, { tabStops, defaultTabStopStep: 30 })).toEqual([[20, 20, 60, 0]])
  })

  // On the first line the tab would reach from 50 to 60, and the box up to 120. On the next it
  // starts from 0 and reaches to 30.
  it('start anew on the next line with the text that they belong to', () => {
    const items = [box(50), tab, box(60)]
    expect(widths(items, 100, { defaultTabStopStep: 30 })).toEqual([[50], [30, 60]])
  })

  // Only 2 px remain behind the tab, too little for a letter, so the text isn't cut to put one
  // there.
  it('leave the text after them to the next line where they end with their own', () => {
    const tabStops = [{ pos: 98, type: 'left' }]
    const lines = breakItems([tab, text('ab')], 100, { tabStops })
    expect(lines.map(line => line.inlines.map(inline => inline.text).join(''))).toEqual([
      '\t',
      'ab',
    ])
  })

  it('leave a drawing that is as wide as a line to the next one', () => {
    expect(widths([tab, box(100)], 100, { defaultTabStopStep: 30 })).toEqual([[30], [100]])
  })

  it.each([
    [false, 60],
    [true, 90],
  ])('stand beyond their line if they may: %s', (reachesOut, expected) => {
    const tabStops = [{ pos: 130, type: 'right', reachesOut }]
    expect(widths([tab, box(40)], 100, { tabStops })).toEqual([[expected, 40]])
  })

  // The word joiner forbids a line end between marker and tab. "longwords" is wider than the line
  // anyway, so it is cut behind them instead of leaving the marker alone.
  it('stay with a marker that a joiner ends', () => {
    const linesOf = (marker: string) =>
      breakItems([text(marker), tab, text('longwords')], 8 * letter, {
        defaultTabStopStep: 1,
      }).map(line => line.inlines.map(inline => inline.text).join(''))
    expect(linesOf('•')[0]).toBe('•')
    expect(linesOf('•\u2060')[0]).toMatch(/^•\u2060\tlong/)
  })
})

// The text is placed word by word, so this holds only if the kerning across the spaces is added
// between the pieces.
it('makes a line as wide as the page draws it', () => {
  const value = 'A Type To Yell AT: A-V W. A. T.'
  const drawn = document.body.appendChild(document.createElement('span'))
  drawn.textContent = value
  drawn.style.font = '40px sans-serif'
  const [line] = breakItems([text(value)], 2000, { defaultStyle: { font: '40px sans-serif' } })
  expect(line!.metrics.width).toBeCloseTo(drawn.getBoundingClientRect().width, 0)
  drawn.remove()
})

describe('joined letters', () => {
  const joiner = '\u200d'
  const mark = '\u200f'

  // The joiner makes a letter take its joined shape although its neighbour is drawn separately. In
  // half the width each item has a line of its own, with nothing to join.
  it('keep their shapes where only the style changes, but not at a line end', () => {
    const items = [text('بب'), text('بب')]
    const shown = (width: number) =>
      breakItems(items, width).map(line =>
        line.inlines.map(inline => inline.displayTextResult.text),
      )
    expect(shown(1000)).toEqual([[`بب${joiner}${mark}`, `${mark}${joiner}بب`]])
    const half = breakItems([text('بب')], 1000)[0]!.metrics.width
    expect(shown(half)).toEqual([['بب'], ['بب']])
  })

  // The room lacks 1 px for "x بب". A space follows these letters, so they must be measured in
  // their unjoined shape, not in a joined one that could be narrower.
  it('do not reach over the spaces that hang', () => {
    const { width } = measureTextIn(canvasMeasures, 'x بب', style)
    const items = [text('x بب '), text('بب')]
    const [line] = breakItems(items, width - 1, { whiteSpaceRule: 'pre-wrap' })
    expect(line!.inlines.map(inline => inline.text)).toEqual(['x '])
  })
})

it('refuses items that it cannot place', () => {
  expect(() => breakItems([text('')], 100)).toThrow('Inline text item should not be empty.')
  const unknown = { type: 'video' } as unknown as InlineItem
  expect(() => breakItems([unknown], 100)).toThrow('Unknown inline item: video')
})
