import { sum } from 'es-toolkit'
import { pxFromPt } from '#common/css-units.ts'
import { sheetLimits } from '#sheet/model/cells/sheet-limits.ts'
import { coordToLabel } from '#sheet/syntax/coord-labels.ts'
import type { BuiltPackage } from '../../container/built-package.ts'
import { emuFromPt } from '../../drawing/units.ts'
import { breaksMark, type CellPlace, linesMark, SheetXml, valueXml } from '../../xlsx/sheet-xml.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { isDrawing } from '../drawing/shape-writer.ts'
import { readColor, readPt } from '../lengths.ts'
import type { Media } from '../media.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { runsLeft } from '../runs-left.ts'
import { coveredCell, isCollapsed } from '../table-parts.ts'
import type { CellFormats } from './cell-formats.ts'
import { cellFormulaXml } from './cell-formula.ts'
import { CellLinks } from './cell-links.ts'
import { CellNotes } from './cell-notes.ts'
import { EqualRows, lettersOfCell } from './equal-rows.ts'
import { hasContent } from './has-content.ts'
import { type JoinedArea, JoinedCells } from './joined-cells.ts'
import { leastRowHeight } from './least-row-height.ts'
import { readCount } from './read-count.ts'
import { richTextXml } from './rich-text.ts'
import { CellAreas } from './rules/cell-areas.ts'
import { hasRules, type RuleAreas, writeSheetRules } from './rules/sheet-rules.ts'
import { SheetColumns } from './sheet-columns.ts'
import { SheetDrawings } from './sheet-drawings.ts'
import { SheetLines } from './sheet-lines.ts'
import type { SheetView } from './sheet-views.ts'
import { readStoredValue, type StoredValue } from './stored-value.ts'

interface SheetTarget {
  readonly file: BuiltPackage
  readonly part: string
  readonly media: Media
}

const usualView: SheetView = { frozenRows: 0, frozenCols: 0, hidesGrid: false }
/** pt, as office programs show columns and rows of which a file says nothing */
const usualColumnWidth = 64
const usualRowHeight = 12.8
/** OpenDocument files have equal cells once with a count, which may reach to the end of the sheet. Modern ones have each. */
const mostEmptyCells = 256

/** Writes the part of one sheet. */
export class SheetWriter {
  readonly #styles: OdfStyles
  readonly #formats: CellFormats
  readonly #target: SheetTarget
  readonly #xml = new SheetXml()
  readonly #drawings: SheetDrawings
  readonly #lines = { rows: new SheetLines(), cols: new SheetLines() }
  readonly #areas: RuleAreas = { styles: new CellAreas(), validations: new CellAreas() }
  readonly #notes = new CellNotes()
  readonly #links: CellLinks
  readonly #columns: SheetColumns
  readonly #joined = new JoinedCells()
  readonly #equalRows = new EqualRows()
  #row = 0
  /** how many columns the widest row takes that was written with all that `mostEmptyCells` allows at its end */
  #widest = 0

  constructor(styles: OdfStyles, formats: CellFormats, target: SheetTarget) {
    this.#styles = styles
    this.#formats = formats
    this.#target = target
    this.#links = new CellLinks(target.file, target.part)
    this.#columns = new SheetColumns(formats)
    // OpenDocument programs show line breaks also in cells that don't wrap, and borders also below texts that run over
    // them.
    this.#xml.format = ` ${breaksMark}="1" ${linesMark}="1"`
    this.#xml.defaultWidth = pxFromPt(usualColumnWidth) / formats.fonts.digitWidth
    this.#drawings = new SheetDrawings(target.part, styles, target.media)
  }

  get part(): string {
    return this.#target.part
  }

  /** Parts have to come in the file's order: columns before rows. `isInHidden`: a group around them is hidden. */
  addPart(element: XmlElement, isInHidden: boolean): void {
    if (element.name === 'table:table-column') this.#writeColumn(element, isInHidden)
    else if (element.name === 'table:table-row') this.#writeRow(element, isInHidden)
    else for (const drawing of elements(element)) this.#drawings.add(drawing)
  }

  /** `look` is that of the whole sheet, and `book` holds what rules of its sheets refer to. */
  finish(
    table: XmlElement,
    look: Properties,
    book: XmlElement,
    { frozenRows, frozenCols, hidesGrid }: SheetView = usualView,
  ): void {
    this.#xml.view = `${runsLeft(look) ? ' rightToLeft="1"' : ''}${hidesGrid ? ' showGridLines="0"' : ''}`
    if (frozenRows > 0 || frozenCols > 0) {
      this.#xml.pane = `<pane xSplit="${frozenCols}" ySplit="${frozenRows}" state="frozen"/>`
    }
    const tabColor = readColor(look.get('table:tab-color') ?? look.get('tableooo:tab-color'))
    if (tabColor) this.#xml.tabColor = `<tabColor rgb="${tabColor}"/>`
    this.#xml.rules = writeSheetRules(table, book, this.#styles, this.#formats, this.#areas)
    this.#xml.columns.push(...this.#columns.write())
    const { file, part } = this.#target
    file.add(part, this.#xml.write())
    this.#notes.addTo(file, part)
    this.#drawings.addTo(file, this.#lines)
  }

  #writeColumn({ attributes }: XmlElement, isInHidden: boolean): void {
    const left = sheetLimits.cols - this.#columns.count
    const count = readCount(attributes['table:number-columns-repeated'], left)
    const look = this.#styles.propertiesOf('table-column', attributes['table:style-name'])
    const width = readPt(look.get('style:column-width'))
    const isHidden = isInHidden || isCollapsed(attributes)
    this.#lines.cols.add(count, isHidden ? 0 : emuFromPt(width ?? usualColumnWidth))
    const size =
      width === undefined ? '' : ` width="${pxFromPt(width) / this.#formats.fonts.digitWidth}"`
    const own = `${size}${isHidden ? ' hidden="1"' : ''}`
    this.#columns.add(count, attributes['table:default-cell-style-name'], own)
  }

  #writeRow(row: XmlElement, isInHidden: boolean): void {
    // Damaged files have rows beyond the end of the sheet.
    if (this.#row >= sheetLimits.rows) return
    const { attributes } = row
    const cells = elements(row).filter(({ name }) => /^table:(?:covered-)?table-cell$/.test(name))
    const count = readCount(attributes['table:number-rows-repeated'], sheetLimits.rows - this.#row)
    const look = this.#styles.propertiesOf('table-row', attributes['table:style-name'])
    const height = readPt(look.get('style:row-height'))
    const isFixed = look.get('style:use-optimal-row-height') === 'false'
    const isHidden = isInHidden || isCollapsed(attributes)
    this.#lines.rows.add(count, isHidden ? 0 : emuFromPt(height ?? usualRowHeight))
    // Scripts write files without measuring their texts. Rows that are too low get no height, and are measured here.
    const keepsHeight =
      height !== undefined &&
      (isFixed ||
        height >=
          leastRowHeight(cells, this.#formats.fonts, (cell, col) => this.#styleOf(cell, col)))
    const rowAttributes =
      (keepsHeight ? ` ht="${height}"${isFixed ? ' customHeight="1"' : ''}` : '') +
      (isHidden ? ' hidden="1"' : '')
    const written = this.#equalRows.take(cells, count)
    // Sheets end in an empty row that repeats to the last one, or to the one before it.
    const isLast = this.#row + count >= sheetLimits.rows - 1 && !cells.some(hasContent)
    if (!isLast || !this.#columns.takeEnd(this.#listStyles(cells))) {
      for (let index = 0; index < written; index++) {
        this.#target.file.budget.addElements(1)
        const rest = this.#takeRest(cells)
        const look = rest === undefined ? '' : ` s="${rest}" customFormat="1"`
        this.#xml.setRow(this.#row + index, rowAttributes + look)
        this.#writeCells(cells, this.#row + index, rest !== undefined)
      }
    }
    this.#row += count
  }

  /**
   * The look of a row whose last cells are empty and alike up to the end of the sheet, or nearly: the row has it then instead of
   * each of these, as a long sheet would have millions. Undefined for other rows, and for one that is wider than those before
   * it: its cells are written, and make the sheet as wide.
   */
  #takeRest(cells: readonly XmlElement[]): number | undefined {
    const last = cells.at(-1)
    if (!last || last.name === coveredCell || hasContent(last)) return undefined
    const countOf = ({ attributes }: XmlElement) =>
      readCount(attributes['table:number-columns-repeated'], sheetLimits.cols)
    if (countOf(last) < mostEmptyCells) return undefined
    const start = sum(cells.slice(0, -1).map(countOf))
    const style =
      last.attributes['table:style-name'] ?? this.#columns.commonStyle(start, mostEmptyCells)
    if (style === undefined) return undefined
    const width = start + mostEmptyCells
    if (width <= this.#widest) return this.#formats.numberOf(style)
    this.#widest = width
    return undefined
  }

  #listStyles(cells: readonly XmlElement[]): (string | undefined)[] {
    const styles: (string | undefined)[] = []
    for (const cell of cells) {
      const { length } = styles
      const count = readCount(
        cell.attributes['table:number-columns-repeated'],
        sheetLimits.cols - length,
      )
      const end = length + count
      for (let col = length; col < end; col++) {
        styles.push(this.#styleOf(cell, col))
      }
    }
    return styles
  }

  /** `hasRest`: the row itself has the look of its last cells, so that all others need their own. */
  #writeCells(cells: readonly XmlElement[], row: number, hasRest: boolean): void {
    let col = 0
    /** the last joined cells up to `col`: those that a covered cell belongs to */
    let joined: JoinedArea | undefined
    for (const cell of cells) {
      // Damaged files have cells beyond the end of their row.
      if (col >= sheetLimits.cols) return
      const { attributes } = cell
      const count = readCount(attributes['table:number-columns-repeated'], sheetLimits.cols - col)
      const place = { row, col }
      joined = this.#joined.from(place) ?? joined
      const isCovered = cell.name === coveredCell
      const hasStyle =
        hasRest ||
        (isCovered && joined !== undefined) ||
        attributes['table:style-name'] !== undefined
      const bounded = hasRest && cell === cells.at(-1) ? 0 : Math.min(count, mostEmptyCells)
      const written = hasContent(cell)
        ? count
        : hasStyle
          ? bounded
          : this.#columns.countSeen(col, bounded)
      this.#noteRules(cell, place, count)
      this.#target.file.budget.addElements(written)
      const stored = written > 0 ? readStoredValue(cell) : undefined
      for (let at = col; stored && at < col + written; at++) {
        const writtenPlace = { row, col: at }
        // Covered cells that stand together as one may belong to several joined ones, side by side.
        if (isCovered) joined = this.#joined.from(writtenPlace) ?? joined
        const cover = isCovered && joined && at <= joined.endCol ? joined.style : undefined
        this.#writeCell(cell, stored, writtenPlace, cover)
      }
      const link = written > 0 ? this.#links.write(cell, place, written) : undefined
      if (link) this.#xml.links.push(link)
      // The cell may be the first of joined ones itself.
      joined = this.#joined.from(place) ?? joined
      for (const child of elements(cell)) {
        if (isDrawing(child)) this.#drawings.add(child, place)
      }
      col += count
    }
  }

  #styleOf({ attributes }: XmlElement, col: number): string | undefined {
    return attributes['table:style-name'] ?? this.#columns.styleOf(col)
  }

  /** `place` is that of the first of `count` equal cells. */
  #noteRules(cell: XmlElement, place: CellPlace, count: number): void {
    const style = this.#styleOf(cell, place.col)
    if (style && hasRules(this.#styles, style)) this.#areas.styles.add(style, place, count)
    const validation = cell.attributes['table:content-validation-name']
    if (validation) this.#areas.validations.add(validation, place, count)
  }

  /** `cover` is the style of the joined cells that hide this one: their outer borders are those of all that they cover. */
  #writeCell(
    cell: XmlElement,
    { value, type, usualFormat }: StoredValue,
    { row, col }: CellPlace,
    cover?: number,
  ): void {
    const { attributes } = cell
    const own = this.#styleOf(cell, col)
    const style = cover ?? this.#formats.numberOf(own, usualFormat)
    const label = coordToLabel({ row, col })
    const cols = readCount(attributes['table:number-columns-spanned'], sheetLimits.cols - col)
    const rows = readCount(attributes['table:number-rows-spanned'], sheetLimits.rows - row)
    if (cols > 1 || rows > 1) {
      this.#joined.add(col, { endRow: row + rows - 1, endCol: col + cols - 1, style })
      this.#xml.merge(`${label}:${coordToLabel({ row: row + rows - 1, col: col + cols - 1 })}`)
    }
    this.#notes.add(cell, label)
    const formula = cellFormulaXml(cell, { row, col })
    const isText = typeof value === 'string' && formula === ''
    const richText = isText ? richTextXml(cell, own, this.#formats.fonts) : undefined
    const content = richText ?? (value === undefined ? formula : formula + valueXml(value))
    this.#target.file.budget.addElements(Math.floor(content.length / lettersOfCell))
    this.#xml.addCell({ row, col }, style, content, richText ? 'inlineStr' : type)
  }
}
