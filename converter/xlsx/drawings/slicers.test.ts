/*
 * Runs `SheetSlicers` on small packages made in memory and compares the texts of the shapes it
 * returns, in their order. Each test writes the parts and their relationships, makes one
 * `SheetSlicers`, and asks it for several slicers by name. The first covers a pivot field, a table
 * column, reuse of what was read, and cutting by height and width. The second covers grouped
 * fields, the choice between pivot caches, and data models.
 */
import { expect, it, vi } from 'vitest'
import { uprightBox } from '../../drawing/box.ts'
import { makePackage, relationshipsXml } from '../../testing/make-package.ts'
import { descendant, ownText } from '../../xml/xml-element.ts'
import { SheetSlicers } from './slicers.ts'

/**
 * The slicers are found through the relationships of `sheetPart`, so neither package needs the
 * sheet's own XML.
 */
const source = { sheetPart: 'xl/one.xml', codeOf: () => undefined }

it('names a slicer and its entries, of a pivot table or of the column of a table', () => {
  const file = makePackage({
    '_rels/.rels': relationshipsXml({ a: ['officeDocument', 'xl/workbook.xml'] }),
    'xl/workbook.xml':
      '<s:workbook><s:sheets><s:sheet name="One" r:id="s"/></s:sheets></s:workbook>',
    'xl/_rels/workbook.xml.rels': relationshipsXml({
      s: ['worksheet', 'one.xml'],
      a: ['slicerCache', 'a.xml'],
      b: ['slicerCache', 'b.xml'],
      p: ['pivotCacheDefinition', 'pivot.xml'],
    }),
    'xl/_rels/one.xml.rels': relationshipsXml({
      l: ['slicer', 'slicers.xml'],
      t: ['table', 't.xml'],
    }),
    'xl/slicers.xml':
      '<x14:slicers><x14:slicer name="R" caption="Region" cache="A"/><x14:slicer name="C" cache="B"/></x14:slicers>',
    'xl/a.xml':
      '<x14:slicerCacheDefinition name="A" sourceName="region"><x14:data><x14:tabular><x14:items><x14:i x="1" s="1"/><x14:i x="0"/></x14:items></x14:tabular></x14:data></x14:slicerCacheDefinition>',
    'xl/b.xml':
      '<x14:slicerCacheDefinition name="B"><x14:extLst><s:ext><x15:tableSlicerCache tableId="7" column="2"/></s:ext></x14:extLst></x14:slicerCacheDefinition>',
    'xl/pivot.xml':
      '<s:pivotCacheDefinition><s:cacheFields><s:cacheField name="region"><s:sharedItems><s:s v="West"/><s:s v="East"/></s:sharedItems></s:cacheField></s:cacheFields></s:pivotCacheDefinition>',
    'xl/t.xml':
      '<s:table id="7" ref="A1:B6" totalsRowCount="1"><s:tableColumns><s:tableColumn id="1"/><s:tableColumn id="2"/></s:tableColumns></s:table>',
  })
  // Rows and columns count from 0, so A1:B6 is rows 0 to 5. The header "Town" and the totals row
  // "Total" must not become entries, and the second "Oslo" must not be listed again.
  const cells = new Map([
    [
      'One',
      {
        0: { 1: { v: 'Town' } },
        1: { 1: { v: 'Oslo' } },
        2: { 1: { v: 'Bern' } },
        3: { 1: { v: 'Oslo' } },
        4: { 1: { v: 'de Bilt' } },
        5: { 1: { v: 'Total' } },
      },
    ],
  ])
  // One instance serves all the expectations below, as it holds what was read.
  const slicers = new SheetSlicers({ ...source, package: file, cells })
  // The background box comes first and has an empty text, which the filter drops.
  const textsOf = (name: string, height = 200) =>
    slicers
      .makeShapes(name, uprightBox(100, height))
      .map(shape => ownText(descendant(shape, 'xdr:txBody', 'a:p', 'a:r', 'a:t')!))
      .filter(Boolean)
  // The order is that of the slicer's items, not of the alphabet: `x="1"` points to East and comes
  // before `x="0"`, West.
  expect(textsOf('R')).toEqual(['Region', 'East', 'West'])
  // The spy starts after the first call has read the parts, so it sees only what a repeated call
  // would read. It has to be checked before "C", whose table is first read when that slicer is
  // asked for.
  const reading = vi.spyOn(file, 'readXml')
  expect(textsOf('R')).toHaveLength(3)
  expect(reading).not.toHaveBeenCalled()
  // This slicer has no caption, so its name is shown. "de Bilt" stands before "Oslo" because the
  // case of letters doesn't decide the order; by character codes it would be last.
  expect(textsOf('C')).toEqual(['C', 'Bern', 'de Bilt', 'Oslo'])
  // The head takes 30 of the 60 px. A usual row takes about 25 px and a gap of 2, so floor(30 /
  // 27) leaves one row.
  expect(textsOf('C', 60)).toEqual(['C', 'Bern'])
  // A name that no slicer has still gives a caption, without entries. At 100 px, ceil(100 / 3)
  // allows 34 letters. In the next case the "L" and 16 emoji of two units each make 33, as a 17th
  // would need 35.
  expect(textsOf('L'.repeat(1000))[0]).toHaveLength(34)
  // No half of an emoji is left at the end.
  expect(textsOf(`L${'😀'.repeat(99)}`)[0]).toHaveLength(33)
})

it('lists months, the entries of one of two pivot tables, and those of a data model, as far as they are in view', () => {
  // The id in the extension is what a slicer's `pivotCacheId` is compared with.
  const pivotCache = (id: number, fields: string) =>
    `<s:pivotCacheDefinition><s:cacheFields>${fields}</s:cacheFields><s:extLst><s:ext><x14:pivotCacheDefinition pivotCacheId="${id}"/></s:ext></s:extLst></s:pivotCacheDefinition>`
  // Both pivot caches get a field of this name, so the name alone can't tell which one a slicer
  // belongs to.
  const region = (name: string) =>
    `<s:cacheField name="region"><s:sharedItems><s:s v="${name}"/></s:sharedItems></s:cacheField>`
  const slicerCache = (name: string, field: string, id: number, items: string) =>
    `<x14:slicerCacheDefinition name="${name}" sourceName="${field}"><x14:data><x14:tabular pivotCacheId="${id}"><x14:items>${items}</x14:items></x14:tabular></x14:data></x14:slicerCacheDefinition>`
  // No slicer here is of a table, so an empty workbook is enough. The months are in `s:groupItems`
  // while `s:sharedItems` is empty, so the group has to be preferred.
  const file = makePackage({
    '_rels/.rels': relationshipsXml({ a: ['officeDocument', 'xl/workbook.xml'] }),
    'xl/workbook.xml': '<s:workbook/>',
    'xl/_rels/workbook.xml.rels': relationshipsXml({
      a: ['slicerCache', 'a.xml'],
      b: ['slicerCache', 'b.xml'],
      c: ['slicerCache', 'c.xml'],
      p: ['pivotCacheDefinition', 'p.xml'],
      q: ['pivotCacheDefinition', 'q.xml'],
    }),
    'xl/_rels/one.xml.rels': relationshipsXml({ l: ['slicer', 'slicers.xml'] }),
    'xl/slicers.xml':
      '<x14:slicers><x14:slicer name="Region" cache="A"/><x14:slicer name="Month" cache="B" showCaption="0"/><x14:slicer name="Event" cache="C" startItem="7"/></x14:slicers>',
    'xl/p.xml': pivotCache(1, region('North')),
    'xl/q.xml': pivotCache(
      2,
      `${region('Asia')}<s:cacheField name="month"><s:sharedItems/><s:fieldGroup><s:groupItems><s:s v="&lt;1/1"/><s:s v="Jan"/><s:s v="Feb"/></s:groupItems></s:fieldGroup></s:cacheField>`,
    ),
    'xl/a.xml': slicerCache('A', 'region', 2, '<x14:i x="0"/>'),
    'xl/b.xml': slicerCache('B', 'month', 2, '<x14:i x="0" nd="1"/><x14:i x="1"/><x14:i x="2"/>'),
    'xl/c.xml':
      '<x14:slicerCacheDefinition name="C"><x14:data><x14:olap><x14:levels><x14:level/><x14:level><x14:ranges><x14:range startItem="6"><x14:i n="[E].&amp;[1]" c="Birthday"/><x14:i n="[E].&amp;[2]" c="Wedding"/></x14:range></x14:ranges></x14:level></x14:levels></x14:olap></x14:data></x14:slicerCacheDefinition>',
  })
  const slicers = new SheetSlicers({ ...source, package: file, cells: new Map() })
  const textsOf = (name: string) =>
    slicers
      .makeShapes(name, uprightBox(100, 200))
      .map(shape => ownText(descendant(shape, 'xdr:txBody', 'a:p', 'a:r', 'a:t')!))
      .filter(Boolean)
  // "North" is in the cache listed first; "Asia" shows that id 2 was followed.
  expect(textsOf('Region')).toEqual(['Region', 'Asia'])
  // With `showCaption="0"` there is no caption. "<1/1" is the first item, but its `nd="1"` moves
  // it behind those with data.
  expect(textsOf('Month')).toEqual(['Jan', 'Feb', '<1/1'])
  // The range starts at 6, which puts "Birthday" at 6 and "Wedding" at 7. The slicer's own
  // `startItem` of 7 leaves out the former.
  expect(textsOf('Event')).toEqual(['Event', 'Wedding'])
})
