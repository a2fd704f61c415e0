/*
 * Checks how text is cut into pieces by font, that each piece is drawn and measured in its own
 * font, and which slot a code point falls into. The first two checks open a view on a document of
 * one paragraph; the last calls `classifyCodePoint` directly.
 */
import { expect, it } from 'vitest'
import { classifyCodePoint } from '#common/fonts/font-slots.ts'
import {
  dataOf,
  linePlugins,
  linesDocument,
  linesSchema,
  text,
} from '#office/layout/lines/testing/line-view.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import { openView } from '../testing/test-view.ts'

const fonts = { value: 'Georgia', eastAsia: 'SimSun' }

function drawText(words: string, attrs: AttrValues) {
  const doc = linesDocument([
    { type: 'paragraph', content: [text(words, { _: 'font_family', ...attrs })] },
  ])
  const view = openView({ doc, plugins: linePlugins })
  view.flush()
  return view
}

// The hint makes × in "2×3" a piece of its own, but leaves é in its word. Where both fonts are the
// same, nothing is cut.
it.each<[string, AttrValues, string[]]>([
  ['abc漢字漢', fonts, ['abc', '漢字漢']],
  ['a한b', fonts, ['a', '한', 'b']],
  ['2×3', fonts, ['2×3']],
  ['2×3', { ...fonts, hint: 'eastAsia' }, ['2', '×', '3']],
  ['café', { ...fonts, hint: 'eastAsia' }, ['café']],
  // An accent of its own goes with its letter.
  ['cafe\u0301!', { ...fonts, hint: 'eastAsia' }, ['cafe\u0301!']],
  ['abc漢字', { value: 'SimSun', eastAsia: 'SimSun' }, ['abc漢字']],
  ['😀', fonts, ['😀']],
])('cuts %s with %j into %j', (words, attrs, pieces) => {
  // The view's text "a" doesn't matter: the view only supplies the plugin, which gets the words
  // and the mark directly.
  const mark = linesSchema.mark('font_family', attrs)
  const plugin = drawText('a', {}).getPlugin('font')!
  expect(plugin.splitTextByFontFamilyMark(words, mark).map(chunk => chunk.text)).toEqual(pieces)
})

it('draws and measures each piece in its own font', () => {
  const { content } = drawText('ab漢字c', fonts)
  const pieces = [...content.querySelectorAll('[data-orli-inline-wrapper]')]
  const fontsOf = (piece: Element) => [
    piece.textContent,
    getComputedStyle(innermost(piece)).fontFamily,
    dataOf(piece, 'line_breaker:inline_item')!.style!.fontFamily,
  ]
  const georgia = expect.stringMatching(/^"?Georgia"?(, ?serif)?$/)
  const simSun = expect.stringMatching(/^"?SimSun"?(, ?serif)?$/)
  expect(pieces.map(fontsOf)).toEqual([
    ['ab', georgia, georgia],
    ['漢字', simSun, simSun],
    ['c', georgia, georgia],
  ])
})

// With the hint alone é (U+00E9) stays latin; `zh-CN` besides moves it to `eastAsia`. A (U+0041)
// stays latin even with hint and `zh`.
it.each([
  [0x6f22, {}, 'eastAsia'],
  [0xe9, { hint: 'eastAsia' }, 'latin'],
  [0xe9, { hint: 'eastAsia', lang: 'zh-CN' }, 'eastAsia'],
  [0x41, { hint: 'eastAsia', lang: 'zh' }, 'latin'],
  [0x41, { preferCs: true }, 'complexScript'],
])('draws U+%x with %j in the %s font', (codePoint, options, slot) => {
  expect(classifyCodePoint(codePoint, options)).toBe(slot)
})

function innermost(element: Element): Element {
  return element.firstElementChild ? innermost(element.firstElementChild) : element
}
