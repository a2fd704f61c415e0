/*
 * Turns a parsed book into a package of parts like those of an xlsx file. The styles get their
 * numbers first, as the cells of the sheets refer to them by number. Each worksheet is then
 * registered with a callback that writes it, and the workbook part lists the sheets by the ids of
 * their relations.
 */
import { BuiltPackage } from '../container/built-package.ts'
import { workbookPart } from '../container/main-part.ts'
import type { OfficePackage } from '../container/office-package.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { makeElement } from '../xml/make-element.ts'
import { parseXml } from '../xml/parse-xml.ts'
import { childElement, childrenNamed, descendant, ownText } from '../xml/xml-element.ts'
import { CellLooks } from './cell-looks.ts'
import { writeSheet } from './write-sheet.ts'

/** Brings a workbook in a single XML file into the parts of a modern one. */
export function openXmlWorkbook(bytes: Uint8Array, budget: ReadingBudget): OfficePackage {
  // Comes before parsing, so that the size is counted before any element is built.
  budget.readText(bytes.length)
  const book = parseXml(bytes, budget)
  const file = new BuiltPackage(workbookPart, budget)
  const relate = (type: string, target: string) =>
    file.relate(workbookPart, { type, target, external: false })
  const looks = new CellLooks(childElement(book, 'ss:Styles'))

  const sheets = childrenNamed(book, 'ss:Worksheet').map((sheet, index) => {
    const part = `xl/worksheets/sheet${index + 1}.xml`
    // The callback holds on to `sheet` and `looks`, so neither may change before it has run.
    file.addLater(part, () => writeSheet(sheet, looks, file, part))
    const visible = descendant(sheet, 'x:WorksheetOptions', 'x:Visible')
    return makeElement('s:sheet', {
      name: sheet.attributes['ss:Name'] ?? `Sheet${index + 1}`,
      'r:id': relate('worksheet', part),
      state: visible && /^Sheet(?:Very)?Hidden/.test(ownText(visible)) ? 'hidden' : undefined,
    })
  })
  file.add('xl/styles.xml', looks.makePart())
  relate('styles', 'xl/styles.xml')
  file.add(workbookPart, makeElement('s:workbook', {}, [makeElement('s:sheets', {}, sheets)]))
  return file
}
