/*
 * Checks that links which damage has taken from an office package are found again, and that none
 * is made up where several answers are possible. A workbook and a presentation have one list of
 * links at a time removed or spoiled, and what the opened package tells of the part is compared
 * with what the whole one tells. Smaller packages show when a picture may be taken for the lost
 * one. The last test drives LostLinks directly.
 */
import { expect, it } from 'vitest'
import { timeAtOnce } from '#common/testing/time-by-size.ts'
import { makePackage, type Parts, packParts, relationshipsXml } from '../testing/make-package.ts'
import { findRelated } from './find-related.ts'
import { LostLinks } from './lost-links.ts'
import { openPackage } from './open-package.ts'
import { relationshipsPartOf } from './part-name.ts'
import { entryPlaces } from './zip-directory.ts'
import { headerPlaces } from './zip-entry.ts'

const drawingOf = (chart: string) => `<wsDr><c:chart r:id="${chart}"/></wsDr>`
const firstCharts = Array.from({ length: 8 }, (_, at) => `chart${at + 1}.xml`)
/**
 * drawing1.xml refers to chart9.xml and chart10.xml, which sorting by letters would turn round, so
 * that a would lead to chart10.xml. In sheet10.xml, the legacyDrawing element is the only sign of
 * the comments. The text of pivotTable1.xml has no id, and its cache is found because there is
 * just one.
 */
const workbook: Parts = {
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
  'xl/worksheets/sheet10.xml':
    '<worksheet><sheetData/><drawing r:id="rId1"/><legacyDrawing r:id="rId2"/></worksheet>',
  'xl/worksheets/_rels/sheet10.xml.rels': relationshipsXml({
    rId1: ['drawing', '../drawings/drawing2.xml'],
    rId2: ['vmlDrawing', '../drawings/vmlDrawing1.vml'],
    rId3: ['comments', '../comments1.xml'],
  }),
  'xl/pivotTables/pivotTable1.xml': '<pivotTableDefinition/>',
  'xl/pivotTables/_rels/pivotTable1.xml.rels': relationshipsXml({
    a: ['pivotCacheDefinition', '../pivotCache/pivotCacheDefinition1.xml'],
  }),
  'xl/pivotCache/pivotCacheDefinition1.xml': '<pivotCacheDefinition/>',
  'xl/drawings/vmlDrawing1.vml': '<xml/>',
  'xl/comments1.xml': '<comments/>',
  'xl/drawings/drawing1.xml': drawingOf('a') + drawingOf('b'),
  'xl/drawings/_rels/drawing1.xml.rels': relationshipsXml({
    a: ['chart', '../charts/chart9.xml'],
    b: ['chart', '../charts/chart10.xml'],
  }),
  'xl/drawings/drawing2.xml': firstCharts.map(drawingOf).join(''),
  'xl/drawings/_rels/drawing2.xml.rels': relationshipsXml(
    Object.fromEntries(firstCharts.map(name => [name, ['chart', `../charts/${name}`]])),
  ),
  ...Object.fromEntries(
    [...firstCharts, 'chart9.xml', 'chart10.xml'].map(name => [
      `xl/charts/${name}`,
      '<chartSpace/>',
    ]),
  ),
}

const title = '<p:ph type="title"/>'
const layoutLinks = relationshipsXml({ a: ['slideMaster', '../slideMasters/slideMaster1.xml'] })
const slideOf = (layout: number) =>
  relationshipsXml({ a: ['slideLayout', `../slideLayouts/slideLayout${layout}.xml`] })
/**
 * Slide 2 shares its title placeholder with layout 2, while slide 3 has none, like layout 1. The
 * id f of the drawn diagram stands in data1.xml, not in the slide. media1.mp4 must not count as an
 * image, or one lost id would face two candidates. theme2.xml belongs to the notes master, which
 * leaves theme1.xml as the only one for the slide master.
 */
const deck: Parts = {
  'ppt/presentation.xml': '<p:presentation/>',
  'ppt/_rels/presentation.xml.rels': relationshipsXml({
    a: ['slideMaster', 'slideMasters/slideMaster1.xml'],
    b: ['slide', 'slides/slide1.xml'],
    c: ['slide', 'slides/slide2.xml'],
    d: ['slide', 'slides/slide3.xml'],
    e: ['theme', 'theme/theme1.xml'],
  }),
  'ppt/slides/slide1.xml': `<p:sld>${title}<p:ph type="ftr" idx="11"/></p:sld>`,
  'ppt/slides/_rels/slide1.xml.rels': slideOf(2),
  'ppt/slides/slide2.xml': `<p:sld>${title}<a:blip r:embed="g"/><dgm:relIds r:dm="b" r:lo="c" r:qs="d" r:cs="e"/></p:sld>`,
  'ppt/slides/_rels/slide2.xml.rels': relationshipsXml({
    a: ['slideLayout', '../slideLayouts/slideLayout2.xml'],
    b: ['diagramData', '../diagrams/data1.xml'],
    c: ['diagramLayout', '../diagrams/layout1.xml'],
    d: ['diagramQuickStyle', '../diagrams/quickStyle1.xml'],
    e: ['diagramColors', '../diagrams/colors1.xml'],
    f: ['diagramDrawing', '../diagrams/drawing1.xml'],
    g: ['image', '../media/image1.png'],
  }),
  'ppt/media/image1.png': '1',
  'ppt/media/media1.mp4': '1',
  'ppt/diagrams/data1.xml': '<dgm:dataModel><dsp:dataModelExt relId="f"/></dgm:dataModel>',
  'ppt/diagrams/layout1.xml': '<dgm:layoutDef/>',
  'ppt/diagrams/quickStyle1.xml': '<dgm:styleDef/>',
  'ppt/diagrams/colors1.xml': '<dgm:colorsDef/>',
  'ppt/diagrams/drawing1.xml': '<dsp:drawing/>',
  'ppt/slides/slide3.xml': '<p:sld/>',
  'ppt/slides/_rels/slide3.xml.rels': slideOf(1),
  'ppt/slideLayouts/slideLayout1.xml': '<p:sldLayout/>',
  'ppt/slideLayouts/_rels/slideLayout1.xml.rels': layoutLinks,
  'ppt/slideLayouts/slideLayout2.xml': `<p:sldLayout>${title}</p:sldLayout>`,
  'ppt/slideLayouts/_rels/slideLayout2.xml.rels': layoutLinks,
  'ppt/slideMasters/slideMaster1.xml':
    '<p:sldMaster><p:sldLayoutId r:id="a"/><p:sldLayoutId r:id="b"/></p:sldMaster>',
  'ppt/slideMasters/_rels/slideMaster1.xml.rels': relationshipsXml({
    a: ['slideLayout', '../slideLayouts/slideLayout1.xml'],
    b: ['slideLayout', '../slideLayouts/slideLayout2.xml'],
    c: ['theme', '../theme/theme1.xml'],
  }),
  'ppt/notesMasters/notesMaster1.xml': '<p:notesMaster/>',
  'ppt/notesMasters/_rels/notesMaster1.xml.rels': relationshipsXml({
    a: ['theme', '../theme/theme2.xml'],
  }),
  'ppt/theme/theme1.xml': '<a:theme/>',
  'ppt/theme/theme2.xml': '<a:theme/>',
}

/** With a list that has become another one after it was packed: the archive still has its old checksum. */
function openDamaged(parts: Parts, list: string) {
  const archive = packParts(parts)
  const text = new TextDecoder('latin1').decode(archive)
  // In latin1, each byte is one character, so a place in the text is a place in the archive. The
  // name stands first in the part's own header and last in the directory, and the offsets lead
  // from there to both checksums.
  const inHeader = text.indexOf(list) - headerPlaces.name + headerPlaces.checksum
  const inDirectory = text.lastIndexOf(list) - entryPlaces.name + entryPlaces.checksum
  // Both copies get the same wrong value, so they agree with each other and only the text
  // contradicts them.
  for (const at of [inHeader, inDirectory]) archive.fill(0, at, at + 4)
  return openPackage(archive)
}

/**
 * Undefined leaves the list out of the archive. Among the others, drawing2.xml gets two control
 * characters in place of its 2, and the ids a and b of two links merge into a control character
 * and b. A list without a second Id stays as it was there, with only its checksum wrong.
 */
const damages: Readonly<Record<string, (list: string) => string | undefined>> = {
  'are missing': () => undefined,
  'are cut off': list => list.slice(0, list.indexOf('Target')),
  'have a damaged namespace': list => list.replace('schemas.openxml', 'schemas'),
  'have lost some letters': list => list.replace(/(?<=Target="[^"]*)\w\.xml/, '\0\u0001.xml'),
  'have become one': list => list.replace(/(?<=Id=")[\s\S]*?Id="/, '\u0001'),
}

it.each(
  Object.entries(damages).flatMap(([name, damage]) => [
    ...[
      'xl/workbook.xml',
      'xl/worksheets/sheet10.xml',
      'xl/drawings/drawing1.xml',
      'xl/pivotTables/pivotTable1.xml',
    ].map(part => [part, name, damage, workbook] as const),
    ...[
      'ppt/slides/slide2.xml',
      'ppt/slides/slide3.xml',
      'ppt/slideLayouts/slideLayout2.xml',
      'ppt/slideMasters/slideMaster1.xml',
    ].map(part => [part, name, damage, deck] as const),
  ]),
)('finds what %s refers to when its links %s', (part, _, damage, parts) => {
  const list = relationshipsPartOf(part)
  const { [list]: links, ...others } = parts
  const left = damage(links as string)
  const damaged =
    left === undefined ? makePackage(others) : openDamaged({ ...others, [list]: left }, list)
  // Ids are left out of the comparison, since a link that is found by its kind has the name of its
  // part as its id.
  const linksOf = (file: typeof damaged) =>
    Array.from(file.relationshipsOf(part).values(), ({ type, target }) => `${type} ${target}`)
  expect(linksOf(damaged)).toEqual(expect.arrayContaining(linksOf(makePackage(parts))))
})

it('finds the layout of a slide whose link to it has other letters', () => {
  const slide = 'ppt/slides/slide3.xml'
  const list = relationshipsPartOf(slide)
  // The folder is called slideLayouts, so this changes only the file name. The list stays
  // well-formed, but its target is a part that doesn't exist.
  const link = (deck[list] as string).replace('slideLayout1', 'slideLayoux1')
  const links = openDamaged({ ...deck, [list]: link }, list).relationshipsOf(slide)
  expect(findRelated(links, 'slideLayout')).toBe('ppt/slideLayouts/slideLayout1.xml')
})

/**
 * Slide 1 has no list, and the only picture is already linked from slide 2. One id is lost and
 * there is one picture in all, so that one is taken.
 */
const slideWithPicture = {
  'ppt/presentation.xml': '<p:presentation/>',
  'ppt/slides/slide1.xml': '<p:sld><a:blip r:embed="a"/></p:sld>',
  'ppt/slides/slide2.xml': '<p:sld><a:blip r:embed="a"/></p:sld>',
  'ppt/slides/_rels/slide2.xml.rels': relationshipsXml({ a: ['image', '../media/image1.png'] }),
  'ppt/media/image1.png': '1',
}
/**
 * With two pictures, both linked from other slides, the one lost id could mean either, so neither
 * is taken.
 */
const slidesWithPictures = {
  ...slideWithPicture,
  'ppt/slides/slide3.xml': '<p:sld><a:blip r:embed="a"/></p:sld>',
  'ppt/slides/_rels/slide3.xml.rels': relationshipsXml({ a: ['image', '../media/image2.png'] }),
  'ppt/media/image2.png': '2',
}

it('finds a picture that others have, too, only where there is no second one', () => {
  const pictureIn = (parts: Parts) =>
    makePackage(parts).relationshipsOf('ppt/slides/slide1.xml').get('a')?.target
  expect(pictureIn(slideWithPicture)).toBe('ppt/media/image1.png')
  expect(pictureIn(slidesWithPictures)).toBeUndefined()
})

// In the first case, slide 2 refers to a picture that isn't there, so the one that is left isn't
// its own. In the second, both slides have lost an id: two in all against one in each, and the
// picture could be that of either.
it.each([
  [
    'a part that is missing',
    'slide2',
    { 'ppt/slides/_rels/slide2.xml.rels': relationshipsXml({ a: ['image', 'image2.png'] }) },
  ],
  ['one of several parts that have lost their links', 'slide1', {}],
])('shows no picture in the place of that of %s', (_, slide, links) => {
  const { 'ppt/slides/_rels/slide2.xml.rels': lost, ...parts } = slideWithPicture
  const file = makePackage({ ...parts, ...links })
  expect(file.relationshipsOf(`ppt/slides/${slide}.xml`).get('a')?.target).not.toBe(
    'ppt/media/image1.png',
  )
})

it('shows no picture in the place of one that is damaged in the archive', () => {
  const archive = packParts(slidesWithPictures)
  const name = 'ppt/media/image2.png'
  const nameAt = new TextDecoder('latin1').decode(archive).indexOf(name)
  // The fixed part of a header takes the 30 bytes before the name. The directory still lists
  // image2.png, so image1.png must not pass for the only picture.
  archive.fill(0, nameAt - 30, nameAt)
  expect(openPackage(archive).relationshipsOf('ppt/slides/slide1.xml').has('a')).toBe(false)
})

// One id faces two free pictures; two ids face two names that differ in more than a number; and
// image2.png has the number 2 though it is the only picture, so image1.png may be the lost one.
it.each([
  ['there is another one', ['a'], ['image1.png', 'image2.png']],
  ['their names have no order', ['a', 'b'], ['flower.png', 'tree.png']],
  ['the number of the first one is missing', ['a'], ['image2.png']],
])("doesn't guess which picture is the lost one where %s", (_, ids, pictures) => {
  const blips = ids.map(id => `<a:blip r:embed="${id}"/>`).join('')
  const file = makePackage({
    'word/document.xml': `<w:document>${blips}</w:document>`,
    ...Object.fromEntries(pictures.map(name => [`word/media/${name}`, name])),
  })
  expect(file.relationshipsOf(file.mainPart).has('a')).toBe(false)
})

it('looks for the links of thousands of parts at once', () => {
  const none = new Map()
  const findLinks = (length: number) => {
    const sheets = Array.from({ length }, (_, at) => `xl/worksheets/sheet${at}.xml`)
    // In this folder, they count as diagramDrawing, and nobody refers to them. That makes
    // LostLinks search the text of every sheet instead of returning what is left.
    const drawings = sheets.map((_, at) => `xl/diagrams/drawing${at}.xml`)
    const links = new LostLinks({
      names: [...sheets, ...drawings],
      linksOf: () => none,
      readText: () => '<drawing r:id="a"/>',
      hasLost: () => true,
    })
    // The first call reads all texts to count the lost ids, and later ones use what it kept.
    // Otherwise, 2000 sheets with 2000 drawings would take 2000 times 4000 readings.
    for (const sheet of sheets) links.complete(sheet)
  }
  expect(timeAtOnce(2000, findLinks)).toBeLessThan(5)
})
