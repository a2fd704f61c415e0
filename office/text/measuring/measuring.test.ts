/*
 * Compares what the measuring modules say of fonts and texts with what the browser itself does,
 * either on a canvas or with elements put on the page. It goes from writing CSS fonts through
 * widths, font metrics and frames to the line boxes that are computed from them. The tests share
 * the page, its language and the measures kept for each font, so they clean up what they add and
 * in places measure a different font first, to show that nothing of it lingers.
 */
import { describe, expect, it, onTestFinished } from 'vitest'
import { toCssFont } from '#common/fonts/css-font.ts'
import { forgetLetters, learnLetters } from '#common/fonts/letters-of-fonts.ts'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import { mergeDrawingStyle, stripVerticalAlign } from '#common/text/lines/drawing-style.ts'
import {
  applyVerticalAlignMetrics,
  measureInlineBox,
  measureObjectBox,
} from '#common/text/lines/inline-boxes.ts'
import {
  mergeLineBoxMetrics,
  normalizeLineBoxMetrics,
} from '#common/text/lines/line-box-metrics.ts'
import { fitStyles, letterFits } from '#common/text/measuring/letter-fit.ts'
import { elt } from '#office/model/dom/elt.ts'
import { measureFontMetrics } from './font-metrics.ts'
import { isFontSizeHonoured } from './font-size-honoured.ts'
import { createHTMLIFrame } from './measurement-frame.ts'
import { pageMeasures } from './page-measures.ts'
import { measureTextMetrics } from './text-metrics.ts'
import { getScriptBaselineOffset, getTextOffsets } from './text-offsets.ts'
import { measureTextWidth } from './text-width.ts'

/** Puts it on the page until the test ends. */
function show<Shown extends Element>(element: Shown): Shown {
  document.body.append(element)
  // Registers with the running test, so this may be called only from within one. Removal happens
  // even if the test fails, and later tests find the page without the element.
  onTestFinished(() => element.remove())
  return element
}

// A ready `font` wins over the other fields, and a size of 0 is kept instead of falling back to
// 10px. Family names with spaces are trimmed and quoted, a properly quoted one stays as it is, and
// quotes inside a name are escaped so that they can't end it early.
it.each<[Parameters<typeof toCssFont>[0], string]>([
  [undefined, '10px sans-serif'],
  [{ font: '1pt x', fontSize: 5 }, '1pt x'],
  [{ fontSize: 0 }, '0px sans-serif'],
  [{ fontWeight: 'bold', fontSize: 12, fontFamily: 'Arial' }, 'bold 12px Arial'],
  [{ fontSize: '14px', lineHeight: 1.5 }, '14px / 1.5 sans-serif'],
  [{ fontFamily: [' Times New Roman', 'x', "'A b'"] }, `10px "Times New Roman",x,'A b'`],
  [{ fontFamily: ['A"; b', '"a"b"'] }, '10px "A\\"; b","\\"a\\"b\\""'],
])('writes the style %j as %j', (style, font) => {
  expect(toCssFont(style)).toBe(font)
})

it('tells the width of a text in any number of fonts, and in what is none', () => {
  const context = document.createElement('canvas').getContext('2d')!
  context.fontKerning = 'normal'
  // Fifty sizes from 10px to 59px, then a word that is no CSS font.
  for (const font of [...Array.from({ length: 50 }, (_, at) => `${10 + at}px serif`), 'none']) {
    // A canvas ignores a font that it can't parse and would stay at 59px serif, so the expected
    // default is set by name.
    context.font = font === 'none' ? '10px sans-serif' : font
    expect(measureTextWidth('Wide', font)).toBeCloseTo(context.measureText('Wide').width, 2)
  }
})

it('measures signs as the page draws them in its language', async () => {
  const { documentElement } = document
  const pageLanguage = documentElement.lang
  // The curly quotes are what matters: which font draws them, and how wide, can depend on the
  // language, which this span inherits from the root element.
  const drawn = show(elt('span', { inline_style: { font: '40px sans-serif' } }, '他说“好”吗'))
  for (const lang of ['en', 'zh-CN']) {
    documentElement.lang = lang
    // The ruler hears of the other language.
    await Promise.resolve()
    const { width } = measureTextMetrics('他说“好”吗', { font: '40px sans-serif' })
    expect(width).toBeCloseTo(drawn.getBoundingClientRect().width, 0)
  }
  // The language belongs to the whole page, so the tests that follow need the former one back.
  documentElement.lang = pageLanguage
})

describe('a font', () => {
  // At 100px the expected numbers can be read off: a line height of 2 gives 200, one of 0.1 gives
  // 10.
  const style = { fontSize: 100, fontFamily: 'serif' }

  it('is measured as a line of the page has it', () => {
    const inline_style = { font: '100px serif', position: 'absolute' }
    const line = show(elt('div', { inline_style }, 'x'))
    const metrics = measureFontMetrics(style)
    expect(metrics.height).toBe(line.getBoundingClientRect().height)
    expect(metrics.lineBoundingBoxAscent).toBeGreaterThan(metrics.lineBoundingBoxDescent)
    // Ascents count upwards from the usual baseline, so that of a subscript is negative.
    expect(metrics.superBaselineAscent).toBeGreaterThan(20)
    expect(metrics.subBaselineAscent).toBeLessThan(-10)
    expect(measureFontMetrics({ ...style, lineHeight: 2 }).height).toBe(200)
    // Such a low line ends above its own baseline, where the ruler's image would stretch it. The
    // 10 comes out only because the image is hidden while the height is read.
    expect(measureFontMetrics({ ...style, lineHeight: 0.1 }).height).toBe(10)
  })

  it('has its text above and below the baseline', () => {
    // 75pt are 100px, the size of `style`, so both ways of measuring can be compared.
    const { top, bottom } = getTextOffsets({ size: 75, family: 'serif' })
    const metrics = measureFontMetrics(style)
    // Offsets count downwards from the baseline and ascents upwards. The top is therefore negative
    // and cancels out against the ascent, while the bottom has the same sign as the descent.
    expect(Math.abs(top + metrics.textBoundingBoxAscent)).toBeLessThanOrEqual(1)
    expect(Math.abs(bottom - metrics.textBoundingBoxDescent)).toBeLessThanOrEqual(1)
    const raised = getScriptBaselineOffset({ size: 75, family: 'serif' }, 'super')
    expect(Math.abs(raised + metrics.superBaselineAscent)).toBeLessThanOrEqual(2)
    // `toBe` asks for the very same object: a size of 0 falls back to 11pt Arial and shares its
    // kept result.
    expect(getTextOffsets({ size: 0 })).toBe(getTextOffsets('11pt Arial'))
  })

  it('that is none measures as the default, not as the one before', () => {
    const usual = measureTextMetrics('text').width
    // Leaves a large serif font behind in the ruler. An invalid font changes nothing in a style,
    // so without a reset the next text would come out at 100px.
    measureTextMetrics('text', style)
    expect(measureTextMetrics('text', { font: 'nonsense"' }).width).toBe(usual)
    measureFontMetrics(style)
    expect(measureFontMetrics({ font: 'nonsense"' })).toEqual(measureFontMetrics())
  })

  it.each(letterFits)('has letters that are %s as wide together as on the page', letterFit => {
    // Carlito would pass for the Calibri of other tests, whose letters are known and never joined.
    learnLetters(['carlito: '])
    onTestFinished(forgetLetters)
    const text = 'To AVOID it, Tom often takes five taxis.'
    const element = show(elt('span', { inline_style: fitStyles[letterFit] }, text))
    // Keeps the text on one line: if it wrapped, the element's box would no longer be as wide as
    // the text.
    element.style.whiteSpace = 'pre'
    for (const family of ['Arial', 'Times New Roman', 'Carlito']) {
      element.style.fontFamily = family
      element.style.fontSize = '100px'
      const measured = measureTextMetrics(text, { font: `100px "${family}"`, letterFit })
      expect(Math.abs(measured.width - element.getBoundingClientRect().width)).toBeLessThan(1)
    }
  })

  it('has its letters as far apart as on the page', () => {
    const style = { font: '20px serif', letterSpacing: '3px' }
    const element = show(elt('span', { inline_style: style }, 'Wide'))
    const { width } = element.getBoundingClientRect()
    expect(measureTextMetrics('Wide', style).width).toBeCloseTo(width, 1)
    expect(measureTextMetrics('Wide', { ...style, letterSpacing: 3 }).width).toBeCloseTo(width, 1)
    // Spacing is added after each of the four letters, the last one included: 4 × 3 = 12px.
    expect(measureTextMetrics('Wide', { font: style.font }).width).toBeCloseTo(width - 12, 1)
  })

  it('draws the size that was asked for', () => {
    const element = show(document.createElement('span'))
    const context = document.createElement('canvas').getContext('2d')!
    expect(isFontSizeHonoured(element, context, 14)).toBe(true)
    // As a web view does that raises small sizes.
    element.style.setProperty('zoom', '2')
    // The check replaces only the element's text and font, so the zoom stays. The element is then
    // twice as wide as the canvas text in all three families.
    expect(isFontSizeHonoured(element, context, 14)).toBe(false)
  })
})

it('gives measuring frames the font faces of the page, in a document in standards mode', () => {
  // The `&` in the address shows whether the rule arrives as plain text: escaped as markup, it
  // would read differently in the frame.
  const face = '@font-face { font-family: Shipped; src: url("https://a.test/f.woff2?a&b"); }'
  show(elt('style', null, face))
  const frame = createHTMLIFrame({ preset: 'metrics' })
  onTestFinished(() => frame.remove())
  const inner = frame.contentDocument!
  expect(inner.compatMode).toBe('CSS1Compat')
  expect(inner.querySelector('style')!.textContent).toContain('https://a.test/f.woff2?a&b')
})

itInTestFonts(
  'measures again when a font face has loaded that came to the page later',
  async () => {
    const late = { font: '50px Late' }
    const mono = { font: '50px "Liberation Mono"' }
    // No face is called Late yet, so a fallback font is measured. That also fills the stores with
    // measures that must be dropped once the face arrives.
    expect(measureTextMetrics('iii', late).width).not.toBe(measureTextMetrics('iii', mono).width)
    expect(measureFontMetrics(late)).not.toEqual(measureFontMetrics(mono))
    const face = '@font-face { font-family: Late; src: local("Liberation Mono"); }'
    show(elt('style', null, face))
    await document.fonts.load(late.font)
    // Polled because the measuring frame loads the face for itself, which may finish later than
    // the page's own loading.
    await expect.poll(() => measureFontMetrics(late)).toEqual(measureFontMetrics(mono))
    // A browser without windows rounds the widths of loaded fonts, and not those of installed ones.
    const { width } = measureTextMetrics('iii', mono)
    expect(measureTextMetrics('iii', late).width).toBeCloseTo(width, 1)
  },
)

describe('boxes', () => {
  it('merge side by side', () => {
    const a = normalizeLineBoxMetrics({ width: 10, textBoxAscent: 8, textBoxDescent: 2 })
    const b = normalizeLineBoxMetrics({ width: 5, textBoxAscent: 6, textBoxDescent: 4 })
    // Both boxes are 10 high, but the merged one takes the larger ascent and the larger descent: 8
    // + 4 = 12. Only the widths add up.
    expect(mergeLineBoxMetrics(a, b)).toMatchObject({
      width: 15,
      textBoxAscent: 8,
      textBoxDescent: 4,
      height: 12,
    })
  })

  it('of objects stand on the baseline', () => {
    const style = { fontSize: 10 }
    const text = measureInlineBox(pageMeasures, '', style)
    const item = { type: 'object', border: { top: 3, left: 1 } } as const
    // The border counts as part of the object: 7 + 1 wide and 40 + 3 above the baseline. Below it,
    // the descent of the surrounding text remains.
    expect(measureObjectBox(pageMeasures, { width: 7, height: 40 }, style, item)).toMatchObject({
      width: 8,
      textBoxAscent: 43,
      textBoxDescent: text.textBoxDescent,
      lineBoxAscent: 43,
    })
  })

  it('of superscripts move up and hold the line of the full-size text', () => {
    const reference = { fontSize: 40 }
    const font = measureFontMetrics(reference)
    const metrics = normalizeLineBoxMetrics({ width: 4, textBoxAscent: 10, textBoxDescent: 2 })
    const style = { verticalAlign: 'super', verticalAlignReferenceStyle: reference }
    // Raising moves height from descent to ascent, so the sum stays 12: raised by 15, the box
    // would have 25 and -13. The line box comes from the 40px reference alone.
    expect(applyVerticalAlignMetrics(pageMeasures, metrics, style)).toEqual({
      width: 4,
      height: 12,
      textBoxAscent: 10 + font.superBaselineAscent,
      textBoxDescent: 2 - font.superBaselineAscent,
      lineBoxAscent: font.lineBoundingBoxAscent,
      lineBoxDescent: font.lineBoundingBoxDescent,
    })
  })
})

it('lays styles over the defaults, the inner ones as well', () => {
  const defaults = { fontSize: 12, fontFamily: 'Arial' }
  const style = {
    fontFamily: 'Times',
    verticalAlign: 'sub',
    verticalAlignReferenceStyle: { fontSize: 9 },
    additionalLineStyles: [{}],
  }
  const merged = mergeDrawingStyle(style, defaults)
  expect(merged?.font).toBe('12px Times')
  // The reference style is laid over the defaults, not over the style that holds it, hence Arial
  // and not Times.
  expect(merged?.verticalAlignReferenceStyle?.font).toBe('9px Arial')
  expect(merged?.additionalLineStyles).toEqual([{ ...defaults, font: '12px Arial' }])
  expect(stripVerticalAlign(style)).toEqual({ fontFamily: 'Times' })
  // With nothing to strip, the same object comes back, not a copy.
  expect(stripVerticalAlign(defaults)).toBe(defaults)
})
