/*
 * Checks the marks of a paragraph schema in both directions: from stored JSON to CSS and elements,
 * and from HTML back to marks. Between these it tests how font marks combine and what addresses
 * links may have. All cases share one schema, and the import without names is there for what it
 * does when loaded.
 */
import '#office/editing/parsing/schema-parser.ts'
import { describe, expect, it } from 'vitest'
import type { MarkJson } from '#office/model/marks/mark-json.ts'
import { addToSet, removeFromSet } from '#office/model/marks/mark-set.ts'
import { setToStyle } from '#office/model/marks/mark-style.ts'
import { renderDomSpec } from '#office/model/rendering/render-dom-spec.ts'
import type { RenderTarget } from '#office/model/rendering/render-spec.ts'
import { paragraphSchema as schema } from '../testing/paragraph-schema.ts'
import { sanitizeLink } from './link.ts'

describe('the style of a text', () => {
  const underline = { _: 'underline' }
  const strike = { _: 'strike' }

  // Sizes are rounded to whole points, so 10.5 gives 11 and 10.4 gives 10, while 0.3 would give 0
  // and is raised to 1. An `exact` size wins over the rounded one. Superscript takes 0.8 of the
  // default 11, which is 8.8. Values that can't be read fall back to a default or leave no style,
  // so that `url(x)` never gets into the CSS.
  it.each<[MarkJson[], Record<string, string>]>([
    [[{ _: 'font_size', value: 10.5 }], { 'font-size': '11pt' }],
    [[{ _: 'font_size', value: 10.4 }], { 'font-size': '10pt' }],
    [[{ _: 'font_size', value: 11, exact: 10.5 }], { 'font-size': '10.5pt' }],
    [[{ _: 'font_size', value: 0.3 }], { 'font-size': '1pt' }],
    [[{ _: 'font_size', value: 'big' }], { 'font-size': '11pt' }],
    [[{ _: 'superscript' }], { 'vertical-align': 'super', 'font-size': '8.8pt' }],
    [[{ _: 'letter_spacing', value: -0.5 }], { 'letter-spacing': '-0.5pt' }],
    [[{ _: 'text_outline', value: '#ff0000', width: 2 }], { '-webkit-text-stroke': '2pt #ff0000' }],
    [
      [{ _: 'text_gradient', value: '#ff0000 0%,#0000ff80 100%', deg: 90 }],
      {
        'background-image': 'linear-gradient(180deg,#ff0000 0%,#0000ff80 100%)',
        '-webkit-background-clip': 'text',
        '-webkit-text-fill-color': 'transparent',
      },
    ],
    [[{ _: 'text_gradient', value: '#ff0000 0%,url(x) 100%' }], {}],
    [
      [{ _: 'text_shadow', value: '#00000080', x: 1, y: 2, blur: 3 }],
      { 'text-shadow': '1px 2px 3px #00000080' },
    ],
    [
      [{ _: 'text_shadow', value: '#000000', blur: 5000 }],
      { 'text-shadow': '0px 0px 20px #000000ff' },
    ],
    [[{ _: 'text_frame', value: '#ff0000', width: 2 }], { outline: '2pt solid #ff0000' }],
    [[{ _: 'text_raise', value: 0.2 }], { position: 'relative', top: '-0.2em' }],
    [[{ _: 'emphasis_marks', value: 'url(x)' }], { 'text-emphasis-style': 'filled dot' }],
    [[underline, strike], { 'text-decoration-line': 'underline line-through' }],
    [
      [{ _: 'font_family', value: 'Helvetica' }],
      { 'font-family': expect.stringMatching(/^"Helvetica","Arial"(,sans-serif)?$/) },
    ],
    [[{ _: 'font_family', value: "'A\\'" }], { 'font-family': String.raw`"A\\"` }],
  ])('%j', (marks, style) => {
    expect({ ...setToStyle(schema.marksFromJSON(marks)) }).toEqual(style)
  })

  it('is that of the document where there are no marks', () => {
    // Looks at these four properties alone; the document may have more.
    expect(schema.getDefaultContentStyles()).toMatchObject({
      'font-size': '11pt',
      'font-family': expect.stringMatching(/^"Arial"(,sans-serif)?$/),
      'font-weight': 'normal',
      color: '#000000',
    })
  })
})

it('puts the fonts of different scripts together', () => {
  const latin = schema.mark('font_family', { value: 'Calibri' })
  const eastern = schema.mark('font_family', { eastAsia: 'SimSun' })
  // The two become one mark because `FontFamilyType` supports merging; its `merge` keeps the
  // attributes of both.
  const both = addToSet(eastern, [latin])
  expect(both.map(mark => mark.attrs)).toEqual([{ value: 'Calibri', eastAsia: 'SimSun' }])
  expect(removeFromSet(eastern, both)[0]!.eq(latin)).toBe(true)
  // The default is read, not stored: the mark itself still has nothing but its `value`.
  expect(latin.getAttrValue('eastAsia')).toBe('Arial')
})

it.each([
  ['a.example/x', 'http://a.example/x'],
  ['HTTPS://a.example', 'HTTPS://a.example'],
  ['mailto:a@b.example', 'mailto:a@b.example'],
  ['tel:+49-30-1234', 'tel:+49-30-1234'],
  ['#top', '#top'],
  ['ja\tvascript:alert(1)', ''],
  ['data:text/html,x', 'http://data:text/html,x'],
  ['  ', ''],
])('links %j to %j', (text, address) => {
  expect(sanitizeLink(text)).toBe(address)
})

// In the viewer a link within the document stays in its tab, while others open a new one. The
// editor gets `orlihref` and no `href`, so the browser has nothing to follow.
it.each<[RenderTarget, string, string]>([
  ['viewer', '#top', 'href="#top"'],
  [
    'viewer',
    'ftp://a.example/',
    'href="ftp://a.example/" target="_blank" rel="noreferrer noopener"',
  ],
  ['editor', '#top', 'orlihref="#top"'],
])('draws for the %s a link to %s', (target, href, attrs) => {
  const mark = schema.mark('link', { href })
  const element = renderDomSpec(mark.type.toDOM(mark, { target })!) as Element
  expect(element.outerHTML).toBe(`<a class="orli-o-doc-pm-mark-link" ${attrs}></a>`)
})

// An unknown style is dropped, which leaves the same element and JSON as no style at all. With a
// known one, `value` is written out as well.
it.each([
  [undefined, '<u></u>', {}],
  ['dotted', '<u style="text-decoration-style: dotted;"></u>', { value: true, style: 'dotted' }],
  [
    'wavy',
    '<u style="text-decoration-style: wavy; text-decoration-thickness: 0.04em;"></u>',
    { value: true, style: 'wavy' },
  ],
  ['url(a.example)', '<u></u>', {}],
])('underlines with a line of the style %s', (style, html, stored) => {
  const [mark] = schema.marksFromJSON([{ _: 'underline', style }])
  const element = renderDomSpec(mark!.type.toDOM(mark!, {})!) as Element
  expect(element.outerHTML).toBe(html)
  expect(mark!.toJSON()).toEqual({ _: 'underline', ...stored })
})

// `+2` counts from level 3 to level 5, which is 18 points. `-5` would be level -2 and is held at
// 1, and `9` is held at 7. 16px are 12 points, and 150% of 11 is 16.5, rounded to 17. A weight of
// 400 inside `<b>` is stored as `strong: false`, not left out, and a link brings its colour and
// underline along.
it.each([
  ['<font size="+2">', { font_size: 18 }],
  ['<font size="-5">', { font_size: 9 }],
  ['<font size="9">', { font_size: 36 }],
  ['<i style="font-size: 16px">', { em: true, font_size: 12 }],
  ['<i style="font-size: 150%">', { em: true, font_size: 17 }],
  ['<i style="font-size: 1.5em">', { em: true }],
  ['<b><i style="font-weight: 400">', { em: true, strong: false }],
  ['<i style="font-weight: 600; font-family: inherit">', { em: true, strong: true }],
  ['<i style="vertical-align: top">', { em: true, superscript: true, subscript: false }],
  ['<a href="a.example">', { link: 'http://a.example', color: '#0F7BE9', underline: true }],
])('reads the marks of %s', (tags, values) => {
  // The tags are left open, as the HTML parser closes them itself.
  const { body } = new DOMParser().parseFromString(`<p>${tags}x`, 'text/html')
  const { node } = schema.getDomParser().parse(body, schema.nodeType('area'))
  // The first text of the first paragraph in the area.
  const text = node.child(0).child(0)
  const read = Object.fromEntries(text.marksRaw.map(mark => [mark.name, mark.getValue()]))
  expect(read).toEqual(values)
})
