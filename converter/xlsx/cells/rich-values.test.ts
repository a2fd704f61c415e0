/*
 * Checks how the values behind a cell's number are followed through several linked parts to a
 * text, an error, a number format or a picture. `read` builds a package in memory and finds parts
 * by using their type as their path. `readAll` adds the metadata that numbers the given values,
 * then returns what was found in the order of those values.
 */
import { expect, it } from 'vitest'
import { makePackage, type Parts, relationshipsXml } from '../../testing/make-package.ts'
import { readRichValues } from './rich-values.ts'

/** Each part of the workbook is called by its type. */
function read(parts: Parts) {
  const file = makePackage({ 'xl/workbook.xml': '<s:workbook/>', ...parts })
  return readRichValues(file, path => {
    // A type that the test gave no part for must come out as undefined, so each test lists only
    // the parts it needs.
    const root = file.readXml(path)
    return root && { path, root }
  })
}

/** Values, each with the fields of one structure */
function readAll(structures: readonly string[], values: readonly string[], more: Parts = {}) {
  const wrap = (items: readonly string[], name: string) =>
    items.map(item => `<s:${name}>${item}</s:${name}>`).join('')
  const numbered = values.map((_, at) => at)
  const { byNumber } = read({
    sheetMetadata: `<s:metadata><s:futureMetadata name="XLRICHVALUE">${wrap(
      numbered.map(at => `<s:rvb i="${at}"/>`),
      'bk',
    )}</s:futureMetadata><s:valueMetadata>${wrap(
      numbered.map(at => `<s:rc t="1" v="${at}"/>`),
      'bk',
    )}</s:valueMetadata></s:metadata>`,
    rdRichValueStructure: `<s:rvStructures>${wrap(
      structures.map(names => names.replace(/\S+/g, '<s:k n="$&"/>')),
      's',
    )}</s:rvStructures>`,
    rdRichValue: `<s:rvData>${values.join('')}</s:rvData>`,
    ...more,
  })
  // Metadata entries refer to values from 0, but cells count from 1: the value at 0 is found under
  // "1".
  return numbered.map(at => byNumber.get(String(at + 1)))
}

/**
 * Fields are matched to the names in the structure by position alone, so their order must be the
 * same.
 */
const value = (structure: number, ...fields: (string | number)[]) =>
  `<s:rv s="${structure}">${fields.map(field => `<s:v>${field}</s:v>`).join('')}</s:rv>`

it('knows what things are called, which error is meant, and how numbers are written', () => {
  const structures = ['Price _DisplayString', '%cvi', 'errorType subType', '_Format']
  const values = [value(0, 5, 'Pencil'), value(1, 0), value(2, 13, 1), value(2, 99, 1), value(3, 1)]
  // The last value has 1 in `_Format`: bag 1 holds 1, style 1 has `dxfid` 0, and look 0 gives
  // "0.0".
  const found = readAll(structures, values, {
    rdSupportingPropertyBag:
      '<s:bags><s:spbData><s:spb><s:v>0</s:v></s:spb><s:spb><s:v>1</s:v></s:spb></s:spbData></s:bags>',
    richStyles:
      '<s:sheet><s:dxfs><s:dxf><s:numFmt formatCode="0.0"/></s:dxf></s:dxfs><s:richStyles><s:rSty/><s:rSty dxfid="0"/></s:richStyles></s:sheet>',
  })
  // The second value has no text itself: its `%cvi` of 0 leads to the first. Error 99 isn't in the
  // table, so nothing replaces what the cell has.
  expect(found).toEqual([
    { text: 'Pencil' },
    { text: 'Pencil' },
    { error: '#CALC!' },
    undefined,
    { numberFormat: '0.0' },
  ])
})

it('finds the pictures that cells took from the web, and those that formulas call by name', () => {
  const links = { a: ['image', 'a.png'], b: ['image', 'https://example.com/b.png'] } as const
  const web = '<s:webImageSrd><s:address r:id="b"/><s:blip r:id="a"/></s:webImageSrd>'
  const found = readAll(['WebImageIdentifier'], [value(0, 0)], {
    rdRichValueWebImage: `<s:list>${web}</s:list>`,
    '_rels/rdRichValueWebImage.rels': relationshipsXml(links),
  })
  expect(found).toEqual([{ picture: 'a.png' }])

  const picture = (name: string, link: string) =>
    `<xdr:pic><xdr:cNvPr name="${name}"/><a:blip r:embed="${link}"/></xdr:pic>`
  const { pictures } = read({
    cellImage: `<s:list>${picture('ID_1', 'a')}${picture('ID_2', 'b')}</s:list>`,
    '_rels/cellImage.rels': relationshipsXml(links),
  })
  // ID_2 is dropped because its link leads out of the package.
  expect([...pictures]).toEqual([['ID_1', 'a.png']])
})
