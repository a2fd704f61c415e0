import { expect, it, vi } from 'vitest'
import { uprightBox } from '../../drawing/box.ts'
import { makePackage, relationshipsXml } from '../../testing/make-package.ts'
import { descendant, ownText } from '../../xml/xml-element.ts'
import { SheetSlicers } from './slicers.ts'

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
      '<s:table id="7" ref="A1:B4"><s:tableColumns><s:tableColumn id="1"/><s:tableColumn id="2"/></s:tableColumns></s:table>',
  })
  const cells = new Map([
    [
      'One',
      {
        0: { 1: { v: 'Town' } },
        1: { 1: { v: 'Oslo' } },
        2: { 1: { v: 'Bern' } },
        3: { 1: { v: 'Oslo' } },
      },
    ],
  ])
  const slicers = new SheetSlicers({ package: file, sheetPart: 'xl/one.xml', cells })
  const textsOf = (name: string, height = 200) =>
    slicers
      .makeShapes(name, uprightBox(100, height))
      .map(shape => ownText(descendant(shape, 'xdr:txBody', 'a:p', 'a:r', 'a:t')!))
      .filter(Boolean)
  expect(textsOf('R')).toEqual(['Region', 'East', 'West'])
  const reading = vi.spyOn(file, 'readXml')
  expect(textsOf('R')).toHaveLength(3)
  expect(reading).not.toHaveBeenCalled()
  expect(textsOf('C')).toEqual(['C', 'Bern', 'Oslo'])
  expect(textsOf('C', 60)).toEqual(['C', 'Bern'])
  expect(textsOf('L'.repeat(1000))[0]).toHaveLength(34)
})
