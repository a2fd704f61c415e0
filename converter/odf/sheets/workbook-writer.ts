import { BuiltPackage } from '../../container/built-package.ts'
import { workbookPart } from '../../container/main-part.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { usualDrawingLook } from '../drawing/usual-drawing-look.ts'
import { Media } from '../media.ts'
import { OdfStyles } from '../odf-styles.ts'
import { CellFormats } from './cell-formats.ts'
import { convertFormula, readsOtherFiles } from './formula.ts'
import { readSheetViews } from './sheet-views.ts'
import { SheetWriter } from './sheet-writer.ts'

/** What a sheet consists of, within groups and headers or outside of them. */
const sheetParts = new Set(['table:table-row', 'table:table-column', 'table:shapes'])
/** How many elements lie around those of a sheet, itself included. */
const sheetDepth = 4

/**
 * Brings an OpenDocument spreadsheet into the parts of a modern workbook, row by row while its content is
 * read: a tree of all cells takes several times as long.
 */
export class WorkbookWriter {
  readonly #source: OfficePackage
  readonly #file: BuiltPackage
  readonly #media: Media
  /** the children of the content's root, among which the styles come before the sheets */
  readonly #lists: XmlElement[] = []
  #looks: { readonly styles: OdfStyles; readonly formats: CellFormats } | undefined
  /** by the sheets' own elements */
  readonly #sheets = new Map<XmlElement, SheetWriter>()

  constructor(source: OfficePackage) {
    this.#source = source
    this.#file = new BuiltPackage(workbookPart, source.budget)
    this.#media = new Media(source, this.#file)
  }

  /** Gets each element of the content as it ends. True for one that needn't be kept: it is written by then, or left out. */
  take(element: XmlElement, around: readonly XmlElement[]): boolean {
    if (around.length === 1) this.#lists.push(element)
    if (!sheetParts.has(element.name) || around[sheetDepth - 2]?.name !== 'office:spreadsheet')
      return false
    const sheet = around[sheetDepth - 1]
    const groups = around.slice(sheetDepth)
    if (sheet?.name !== 'table:table' || !groups.every(isGroup)) return false
    if (isCopyOfOtherFile(sheet)) return true
    const isHidden = groups.some(({ attributes }) => attributes['table:display'] === 'false')
    this.#writerOf(sheet).addPart(element, isHidden)
    return true
  }

  finish(content: XmlElement): OfficePackage {
    const book = descendant(content, 'office:body', 'office:spreadsheet')
    if (!book) throw new Error('The file holds no sheets.')
    const file = this.#file
    const { styles, formats } = this.#readLooks()
    const views = readSheetViews(this.#source.readXml('settings.xml'))
    const relate = (type: string, target: string) =>
      file.relate(workbookPart, { type, target, external: false })

    const tables = childrenNamed(book, 'table:table').filter(table => !isCopyOfOtherFile(table))
    const sheets = tables.map((table, index) => {
      const name = table.attributes['table:name'] ?? `Sheet${index + 1}`
      const writer = this.#writerOf(table)
      const look = styles.propertiesOf('table', table.attributes['table:style-name'])
      writer.finish(table, look, book, views.get(name))
      const isHidden = look.get('table:display') === 'false'
      const id = relate('worksheet', writer.part)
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

  #writerOf(sheet: XmlElement): SheetWriter {
    const known = this.#sheets.get(sheet)
    if (known) return known
    const { styles, formats } = this.#readLooks()
    const part = `xl/worksheets/sheet${this.#sheets.size + 1}.xml`
    const writer = new SheetWriter(styles, formats, { file: this.#file, part, media: this.#media })
    this.#sheets.set(sheet, writer)
    return writer
  }

  #readLooks() {
    if (!this.#looks) {
      const own = makeElement('office:document-content', {}, this.#lists)
      const styles = new OdfStyles(
        [this.#source.readXml('styles.xml'), own],
        usualDrawingLook(this.#source),
      )
      this.#looks = { styles, formats: new CellFormats(styles) }
    }
    return this.#looks
  }
}

/** Rows and columns may stand in groups and headers. */
function isGroup({ name }: XmlElement): boolean {
  return /^table:table-(?:row|column|header)/.test(name)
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

/** What formulas call by a name: ranges, formulas, and the tables that are filtered or sorted. */
function listNames(book: XmlElement): XmlElement[] {
  const list = childrenNamed(book, 'table:named-expressions')[0]
  const tables = childrenNamed(book, 'table:database-ranges')[0]
  return [
    ...childrenNamed(tables, 'table:database-range'),
    ...childrenNamed(list, 'table:named-range'),
    ...childrenNamed(list, 'table:named-expression'),
  ].flatMap(({ attributes }) => {
    const name = attributes['table:name']
    const table = attributes['table:target-range-address']
    // ".A1" becomes ".$A$1": a table stays where it is, whatever cell names it.
    const range =
      attributes['table:cell-range-address'] ??
      table?.replace(/\.([A-Z]+)(?=\d+(?::|$))/g, '.$$$1$$')
    const formula = range ? `[${range}]` : (attributes['table:expression'] ?? '')
    if (!name || readsOtherFiles(formula)) return []
    return makeElement('s:definedName', { name }, [convertFormula(formula)])
  })
}
