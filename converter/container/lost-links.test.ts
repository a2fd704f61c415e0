import { expect, it } from 'vitest'
import { makePackage, type Parts, relationshipsXml } from '../testing/make-package.ts'
import { LostLinks } from './lost-links.ts'
import { relationshipsPartOf } from './part-name.ts'

const drawingOf = (chart: string) => `<wsDr><c:chart r:id="${chart}"/></wsDr>`
const parts: Parts = {
  '_rels/.rels': relationshipsXml({ a: ['officeDocument', 'xl/workbook.xml'] }),
  'xl/workbook.xml': '<workbook/>',
  'xl/_rels/workbook.xml.rels': relationshipsXml({
    one: ['worksheet', 'worksheets/sheet2.xml'],
    two: ['worksheet', 'worksheets/sheet10.xml'],
    three: ['styles', 'styles.xml'],
  }),
  'xl/styles.xml': '<styleSheet/>',
  'xl/worksheets/sheet2.xml': '<worksheet><sheetData/><drawing r:id="rId1"/></worksheet>',
  'xl/worksheets/_rels/sheet2.xml.rels': relationshipsXml({
    rId1: ['drawing', '../drawings/drawing1.xml'],
  }),
  'xl/worksheets/sheet10.xml': '<worksheet><sheetData/><drawing r:id="rId1"/></worksheet>',
  'xl/worksheets/_rels/sheet10.xml.rels': relationshipsXml({
    rId1: ['drawing', '../drawings/drawing2.xml'],
  }),
  'xl/drawings/drawing1.xml': drawingOf('a') + drawingOf('b'),
  'xl/drawings/_rels/drawing1.xml.rels': relationshipsXml({
    a: ['chart', '../charts/chart9.xml'],
    b: ['chart', '../charts/chart10.xml'],
  }),
  'xl/drawings/drawing2.xml': drawingOf('a'),
  'xl/drawings/_rels/drawing2.xml.rels': relationshipsXml({
    a: ['chart', '../charts/chart1.xml'],
  }),
  'xl/charts/chart1.xml': '<chartSpace/>',
  'xl/charts/chart9.xml': '<chartSpace/>',
  'xl/charts/chart10.xml': '<chartSpace/>',
}

const damages: Readonly<Record<string, (list: string) => string | undefined>> = {
  'are missing': () => undefined,
  'are cut off': list => list.slice(0, list.indexOf('Target')),
  'have a damaged namespace': list => list.replace('schemas.openxml', 'schemas'),
  'have lost some letters': list => list.replace(/(?<=Target="[^"]*)\w\.xml/, '\0\u0001.xml'),
}

it.each(
  Object.entries(damages).flatMap(([name, damage]) =>
    ['xl/workbook.xml', 'xl/worksheets/sheet10.xml', 'xl/drawings/drawing1.xml'].map(
      part => [part, name, damage] as const,
    ),
  ),
)('finds what %s refers to when its links %s', (part, _, damage) => {
  const list = relationshipsPartOf(part)
  const { [list]: links, ...others } = parts
  const left = damage(links as string)
  const damaged = makePackage(left === undefined ? others : { ...others, [list]: left })
  const linksOf = (file: typeof damaged) =>
    Array.from(file.relationshipsOf(part).values(), ({ type, target }) => `${type} ${target}`)
  expect(linksOf(damaged)).toEqual(expect.arrayContaining(linksOf(makePackage(parts))))
})

it("doesn't guess which of several pictures is the lost one", () => {
  const file = makePackage({
    'word/document.xml': '<w:document><a:blip r:embed="a"/></w:document>',
    'word/media/image1.png': '1',
    'word/media/image2.png': '2',
  })
  expect(file.relationshipsOf(file.mainPart).has('a')).toBe(false)
})

it('looks for the links of thousands of parts at once', () => {
  const sheets = Array.from({ length: 8000 }, (_, at) => `xl/worksheets/sheet${at}.xml`)
  const drawings = sheets.map((_, at) => `xl/drawings/drawing${at}.xml`)
  const none = new Map()
  const start = performance.now()
  const links = new LostLinks([...sheets, ...drawings], () => none)
  for (const sheet of sheets) links.complete(sheet, none, () => '<drawing r:id="a"/>')
  // Comparing the names of all drawings for each sheet takes half a minute.
  expect(performance.now() - start).toBeLessThan(5000)
})
