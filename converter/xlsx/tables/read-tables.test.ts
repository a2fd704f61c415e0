/*
 * Checks how escaped characters in the names of columns are read, and that the names become keys
 * in lower case.
 */
import { expect, it } from 'vitest'
import { makePackage, relationshipsXml } from '../../testing/make-package.ts'
import { readTables } from './read-tables.ts'

it('names columns as formulas do, whatever characters their names have', () => {
  // The sheet itself isn't in the package, as only its relationships are needed to find the table.
  const file = makePackage({
    '_rels/.rels': relationshipsXml({ a: ['officeDocument', 'xl/workbook.xml'] }),
    'xl/workbook.xml': '<s:workbook/>',
    'xl/_rels/one.xml.rels': relationshipsXml({ t: ['table', 't.xml'] }),
    'xl/t.xml':
      '<s:table ref="A1:C2"><s:tableColumns><s:tableColumn name="Net_x000D__x000a_sum"/>' +
      '<s:tableColumn name="a_x0009_b"/><s:tableColumn name="c_x005F_x0009_"/></s:tableColumns></s:table>',
  })
  const [table] = readTables(file, 'xl/one.xml', 'One')
  // The escaped underscore, _x005F_, keeps the text after it from being read as a tab.
  expect([...table!.columns.keys()].sort()).toEqual(['a\tb', 'c_x0009_', 'net\nsum'])
})
