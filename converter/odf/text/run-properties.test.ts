/*
 * Checks the `w:rPr` that `makeRunProperties` builds by looking up one child element and its
 * attributes. Fonts and shifts are tested with bare maps and no styles, borders with a map read
 * from a parsed style, since there the names under which the style keeps them matter.
 */
import { expect, it } from 'vitest'
import { parseXml } from '../../xml/parse-xml.ts'
import { childElement } from '../../xml/xml-element.ts'
import { OdfStyles } from '../odf-styles.ts'
import { makeRunProperties } from './run-properties.ts'

// A quarter of 12 pt is 0.25 × 12 × 2 = 6 half-points, hence -6 for letters that keep their size.
// No shift gives no element.
it.each([
  ['super 100%', 'w:position', '8'],
  ['-25% 100%', 'w:position', '-6'],
  ['sub 58%', 'w:vertAlign', 'subscript'],
  ['0% 100%', 'w:position', undefined],
])('moves letters by "%s"', (position, name, value) => {
  const look = new Map([['style:text-position', position]])
  const moved = childElement(makeRunProperties(look, new OdfStyles([])), name)
  expect(moved?.attributes['w:val']).toBe(value)
})

it('finds the fonts of all letters in lists of families, too', () => {
  const look = new Map([
    ['fo:font-family', '"Times New Roman", serif'],
    ['style:font-family-asian', "'MS Mincho'"],
  ])
  const fonts = childElement(makeRunProperties(look, new OdfStyles([])), 'w:rFonts')
  expect(fonts?.attributes).toMatchObject({
    'w:ascii': 'Times New Roman',
    'w:eastAsia': 'MS Mincho',
    'w:cs': 'Times New Roman',
  })
})

it.each(['fo', 'loext'])(
  'draws a line around words, not around the paragraph that they make up (%s)',
  prefix => {
    const styles = new OdfStyles([
      parseXml(
        `<office:document-styles><office:styles><style:style style:name="A" style:family="paragraph"><style:text-properties ${prefix}:border="0.5pt solid #ff0000"/></style:style></office:styles></office:document-styles>`,
      ),
    ])
    const look = styles.propertiesOf('paragraph', 'A')
    expect(look.has('fo:border')).toBe(false)
    // `w:sz` counts eighths of a point: 0.5 × 8 = 4.
    const frame = childElement(makeRunProperties(look, styles), 'w:bdr')
    expect(frame?.attributes).toMatchObject({ 'w:val': 'single', 'w:sz': '4', 'w:color': 'ff0000' })
  },
)
