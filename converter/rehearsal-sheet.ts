/*
 * Builds a small xlsx package in memory from XML strings: styles, shared strings and one sheet
 * with a merged heading, numbers, dates and formulas. The strings are made once, when the module
 * loads; each call of `makeUsualWorkbook` encodes them into a new package. Cells point into the
 * other parts by index, so the order within `styles` and `strings` matters.
 */
import { BuiltPackage } from './container/built-package.ts'
import { workbookPart } from './container/main-part.ts'
import type { ReadingBudget } from './container/reading-budget.ts'
import { mainNamespace } from './xlsx/sheet-xml.ts'
import { parseXml } from './xml/parse-xml.ts'

const namespace = `xmlns="${mainNamespace}"`

const sides = ['left', 'right', 'top', 'bottom']
const lines = sides.map(side => `<${side} style="thin"><color rgb="FF336699"/></${side}>`).join('')

/**
 * The `s` of a cell counts the `xf` from 0: 1 is the heading, 2 a number with borders, 3 a date.
 * `fillId="2"` is likewise the third fill, so the two empty ones have to stay before it.
 */
const styles = `<styleSheet ${namespace}><numFmts count="1"><numFmt numFmtId="164" formatCode="#,##0.00"/></numFmts>
<fonts><font><sz val="11"/><name val="Calibri"/></font><font><b/><sz val="14"/><color rgb="FFFFFFFF"/><name val="Calibri"/></font></fonts>
<fills><fill/><fill/><fill><patternFill patternType="solid"><fgColor rgb="FF336699"/></patternFill></fill></fills>
<borders><border/><border>${lines}</border></borders>
<cellXfs><xf/><xf fontId="1" fillId="2" borderId="1"><alignment horizontal="center" wrapText="1"/></xf><xf numFmtId="164" borderId="1"/><xf numFmtId="14"/></cellXfs></styleSheet>`

const rows = Array.from({ length: 12 }, (_, at) => {
  // Row 1 is the heading, so these are rows 2 to 13. Row 2 gets 2469 in B and 4938 in D, which is
  // what its formula `B2*2` gives.
  const row = at + 2
  return `<row r="${row}"><c r="A${row}" t="s"><v>${at % 2}</v></c><c r="B${row}" s="2"><v>${1234.5 * row}</v></c><c r="C${row}" s="3"><v>${45_000 + row}</v></c><c r="D${row}" s="2"><f>B${row}*2</f><v>${2469 * row}</v></c></row>`
})

const sheet = `<worksheet ${namespace}><cols><col min="1" max="1" width="24" customWidth="1"/></cols><sheetData>
<row r="1" ht="30" customHeight="1"><c r="A1" t="s" s="1"><v>0</v></c><c r="B1" s="1"/></row>${rows.join('')}
</sheetData><mergeCells><mergeCell ref="A1:B1"/></mergeCells></worksheet>`

const strings = `<sst ${namespace}><si><t>Heading</t></si><si><t>Words that are longer than their cell</t></si></sst>`

/** A workbook of one sheet that has what most sheets have. `rehearsal.ts` says what it is read for. */
export function makeUsualWorkbook(budget: ReadingBudget): BuiltPackage {
  const workbook = new BuiltPackage(workbookPart, budget)
  const encode = (xml: string) => new TextEncoder().encode(xml)
  const relate = (type: string, content: string) => {
    const target = `xl/${type}.xml`
    // The reader of workbooks goes through the bytes of these parts itself.
    workbook.add(target, encode(content))
    return workbook.relate(workbook.mainPart, { type, target, external: false })
  }
  relate('styles', styles)
  relate('sharedStrings', strings)
  const id = relate('worksheet', sheet)
  // Names the sheet by the id of its relationship, so it can be written only after `relate` has
  // returned that.
  const main = `<workbook ${namespace}><sheets><sheet name="Sheet1" sheetId="1" r:id="${id}"/></sheets></workbook>`
  workbook.add(workbook.mainPart, parseXml(encode(main)))
  return workbook
}
