/*
 * Writes one worksheet part per table, then the styles part, then the workbook part that ties them
 * together. Every sheet writer gets the same styles, formats and media, so the order counts: the
 * styles part is made from the formats only after the last sheet is written. Each part is also
 * related to the workbook, and sheets are listed by the ids this gives.
 */
import { BuiltPackage } from '../../container/built-package.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { Media } from '../media.ts'
import { OdfStyles } from '../odf-styles.ts'
import { CellFormats } from './cell-formats.ts'
import { convertFormula, readsOtherFiles } from './formula.ts'
import { readFrozenPanes } from './frozen-panes.ts'
import { SheetWriter } from './sheet-writer.ts'

const workbookPart = 'xl/workbook.xml'

/** Brings an OpenDocument spreadsheet into the parts of a modern workbook. */
export function openSheets(source: OfficePackage, content: XmlElement): OfficePackage {
  const book = descendant(content, 'office:body', 'office:spreadsheet')
  if (!book) throw new Error('The file holds no sheets.')
  const file = new BuiltPackage(workbookPart, source.budget)
  const styles = new OdfStyles([source.readXml('styles.xml'), content])
  const formats = new CellFormats(styles)
  const media = new Media(source, file)
  const panes = readFrozenPanes(source.readXml('settings.xml'))
  const relate = (type: string, target: string) =>
    file.relate(workbookPart, { type, target, external: false })

  // Copies are dropped before the numbering, so part names have no gaps: if the second of three
  // tables is a copy, the third becomes sheet2.xml.
  const tables = childrenNamed(book, 'table:table').filter(table => !isCopyOfOtherFile(table))
  const sheets = tables.map((table, index) => {
    const name = table.attributes['table:name'] ?? `Sheet${index + 1}`
    const target = `xl/worksheets/sheet${index + 1}.xml`
    new SheetWriter(styles, formats, { file, part: target, media }).write(
      table,
      panes.get(name),
      book,
    )
    // Whether a sheet is hidden is told by the table's style, not by the table itself.
    const look = styles.propertiesOf('table', table.attributes['table:style-name'])
    const isHidden = look.get('table:display') === 'false'
    const id = relate('worksheet', target)
    return makeElement('s:sheet', { name, 'r:id': id, state: isHidden ? 'hidden' : undefined })
  })
  file.add('xl/styles.xml', formats.makePart())
  relate('styles', 'xl/styles.xml')
  file.add(
    workbookPart,
    makeElement('s:workbook', {}, [
      makeElement('s:sheets', {}, sheets),
      makeElement('s:definedNames', {}, listNames(book)),
      makeElement('s:calcPr', { iterate: isIterative(book) ? 1 : undefined }),
    ]),
  )
  return file
}

/** What formulas read of other files is kept in sheets that nobody sees. */
function isCopyOfOtherFile({ attributes }: XmlElement): boolean {
  return readsOtherFiles(attributes['table:name'] ?? '')
}

/** Whether formulas may read their own results. */
function isIterative(book: XmlElement): boolean {
  const iteration = descendant(book, 'table:calculation-settings', 'table:iteration')
  return iteration?.attributes['table:status'] === 'enable'
}

/**
 * Takes only the names that stand directly in the book, ranges before expressions, not those
 * within a single table.
 */
function listNames(book: XmlElement): XmlElement[] {
  const list = childrenNamed(book, 'table:named-expressions')[0]
  return [
    ...childrenNamed(list, 'table:named-range'),
    ...childrenNamed(list, 'table:named-expression'),
  ].flatMap(({ attributes }) => {
    const range = attributes['table:cell-range-address']
    // Brackets make an address a reference as formulas have it, so `$Data.$A$1` becomes
    // `[$Data.$A$1]` and both kinds of names go through the same check and conversion.
    const formula = range ? `[${range}]` : (attributes['table:expression'] ?? '')
    if (readsOtherFiles(formula)) return []
    return makeElement('s:definedName', { name: attributes['table:name'] }, [
      convertFormula(formula),
    ])
  })
}
