import { bench, describe } from 'vitest'
import { openPackage } from '../container/open-package.ts'
import { FileImages } from '../images/file-images.ts'
import { packParts, relationshipsXml } from '../testing/make-package.ts'
import { convertTopFirst, convertXlsx } from './convert-xlsx.ts'

const rowCount = 20_000

/** Numbers, shared texts and a formula: ten cells, as most programs write them. */
function writeRow(row: number): string {
  const number = (col: string) => `<c r="${col}${row}"><v>${row * 1.25}</v></c>`
  const text = (col: string) => `<c r="${col}${row}" t="s"><v>${row % 1000}</v></c>`
  const total = `<c r="J${row}"><f>A${row}*B${row}</f><v>${(row * 1.25) ** 2}</v></c>`
  return `<row r="${row}">${[...'ABCDE'].map(number).join('')}${[...'FGHI'].map(text).join('')}${total}</row>`
}

const rows = Array.from({ length: rowCount }, (_, at) => writeRow(at + 1)).join('')
const texts = Array.from({ length: 1000 }, (_, at) => `<si><t>Article ${at}</t></si>`).join('')
const namespace = 'xmlns="http://schemas.openxmlformats.org/spreadsheetml/2006/main"'
const bytes = packParts({
  '_rels/.rels': relationshipsXml({ a: ['officeDocument', 'xl/workbook.xml'] }),
  'xl/workbook.xml': `<workbook ${namespace}><sheets><sheet name="One" r:id="s"/></sheets></workbook>`,
  'xl/_rels/workbook.xml.rels': relationshipsXml({
    s: ['worksheet', 'one.xml'],
    u: ['sharedStrings', 'strings.xml'],
  }),
  'xl/one.xml': `<worksheet ${namespace}><sheetData>${rows}</sheetData></worksheet>`,
  'xl/strings.xml': `<sst ${namespace}>${texts}</sst>`,
})

/** Opened anew each time, as there is a limit to what one opened file may take. */
const open = () => openPackage(bytes)

describe('a sheet of 200,000 cells', () => {
  bench('its top can be shown', () => {
    const file = open()
    convertTopFirst(file, new FileImages(file), { findInView: () => undefined }).next()
  })
  bench('all of it is read', () => {
    const file = open()
    convertXlsx(file, new FileImages(file))
  })
  bench('it is unpacked, for comparison', () => {
    open().readBytes('xl/one.xml')
  })
})
