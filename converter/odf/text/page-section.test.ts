/*
 * Parses small style documents, makes a section from their master `M` and checks the resulting
 * elements and attributes. Lengths go in as inches and come out in 1/20 pt, 1440 to the inch. Each
 * test declares only the layout attributes it is about, so other values fall back to defaults.
 */
import { expect, it } from 'vitest'
import { parseXml } from '../../xml/parse-xml.ts'
import { childElement, childrenNamed } from '../../xml/xml-element.ts'
import { OdfStyles } from '../odf-styles.ts'
import { plainText } from '../plain-text.ts'
import { makeSection } from './page-section.ts'

it('has a first page without the number of the others, and long headers apart from the text', () => {
  const footer = (name: string, text: string) => `<${name}><text:p>${text}</text:p></${name}>`
  // Only the footer has a text for the first page, under its `loext` name. The header style has a
  // distance of 0.2in, and there is no footer style, so that distance is 0.
  const styles = new OdfStyles([
    parseXml(`<office:document-styles>
      <office:automatic-styles><style:page-layout style:name="L"><style:header-style>
        <style:header-footer-properties fo:min-height="0in" fo:margin-bottom="0.2in"/></style:header-style></style:page-layout></office:automatic-styles>
      <office:master-styles><style:master-page style:name="M" style:page-layout-name="L">
        ${footer('style:header', 'head')}${footer('style:footer', '1')}${footer('loext:footer-first', 'title')}
      </style:master-page></office:master-styles></office:document-styles>`),
  ])
  // What the writer returns becomes the `r:id` of a reference, so text and distance can be read
  // straight from the section.
  const section = makeSection(
    'M',
    styles,
    (_kind, text, { distance }) => `${plainText(text).trim()} ${distance}`,
    { isAlone: false },
  )
  const shown = ['w:headerReference', 'w:footerReference'].map(name =>
    childrenNamed(section, name).map(({ attributes }) => attributes['r:id']),
  )
  // Each row holds the default, even and first pages, in this order. 0.2 * 1440 = 288. Even pages
  // have no text of their own and repeat the usual one, as does the header of the first page.
  expect(shown).toEqual([
    ['head 288', 'head 288', 'head 288'],
    ['1 0', '1 0', 'title 0'],
  ])
  // Word shows the references of type `first` only in sections with this element.
  expect(childrenNamed(section, 'w:titlePg')).toHaveLength(1)
})

it.each([
  ['right', 'oddPage'],
  ['left', 'evenPage'],
  ['all', 'nextPage'],
])('begins pages for the %s side of the paper there', (usage, type) => {
  // The usage is an attribute of the layout itself, not of its properties.
  const styles = new OdfStyles([
    parseXml(`<office:document-styles><office:automatic-styles><style:page-layout style:name="L" style:page-usage="${usage}"/></office:automatic-styles>
      <office:master-styles><style:master-page style:name="M" style:page-layout-name="L"/></office:master-styles></office:document-styles>`),
  ])
  const section = makeSection('M', styles, () => '', { isAlone: false })
  expect(childElement(section, 'w:type')?.attributes['w:val']).toBe(type)
})

it('keeps the distance of a line from the text also where the page has no line', () => {
  // Padding is given for the left side only, so the right one shows the bare margin.
  const page = 'fo:margin="1in" fo:border="none" fo:padding-left="0.5in"'
  const styles = new OdfStyles([
    parseXml(`<office:document-styles><office:automatic-styles><style:page-layout style:name="L">
      <style:page-layout-properties ${page}/></style:page-layout></office:automatic-styles>
      <office:master-styles><style:master-page style:name="M" style:page-layout-name="L"/></office:master-styles></office:document-styles>`),
  ])
  const section = makeSection('M', styles, () => '', { isAlone: true })
  const margins = childElement(section, 'w:pgMar')!.attributes
  // Left: 1in of margin and 0.5in of padding, 1440 + 720 = 2160. Right: 1440.
  expect([margins['w:left'], margins['w:right']].map(Number)).toEqual([1.5 * 1440, 1440])
})

it('has lines on a grid where the page has one', () => {
  const gridOf = (mode: string) => {
    // Both heights are there in either mode, so the mode alone decides whether there is a grid.
    const grid = `style:layout-grid-mode="${mode}" style:layout-grid-base-height="0.2in" style:layout-grid-ruby-height="0.05in"`
    const styles = new OdfStyles([
      parseXml(`<office:document-styles><office:automatic-styles><style:page-layout style:name="L">
        <style:page-layout-properties ${grid}/></style:page-layout></office:automatic-styles>
        <office:master-styles><style:master-page style:name="M" style:page-layout-name="L"/></office:master-styles></office:document-styles>`),
    ])
    const section = makeSection('M', styles, () => '', { isAlone: false })
    return childElement(section, 'w:docGrid')?.attributes['w:linePitch']
  }
  // The pitch is the sum of both heights: 288 + 72 = 360. Mode `none` gives no `w:docGrid` at all,
  // hence undefined.
  expect(['line', 'none'].map(gridOf)).toEqual(['360', undefined])
})
