import type { PivotLineJson } from '../pivot-json.ts'
import type { ShownAxis } from './shown-axis.ts'
import type { ShownPivotTable } from './shown-pivot-table.ts'

/** What a cell of a table is about. `LabelTexts` makes its text from this, unless the file has it. */
export type PivotCellContent =
  /** the name of the only data field */
  | { readonly kind: 'dataName' }
  /** What an axis is called. The name stands in one of its cells. */
  | { readonly kind: 'caption'; readonly axis: ShownAxis; readonly isShown: boolean }
  /** The label of a grand total stands in its first cell. Without a line, all are empty. */
  | {
      readonly kind: 'grand'
      readonly axis: ShownAxis
      readonly line: PivotLineJson | undefined
      readonly isFirst: boolean
    }
  | PivotLabel
  /** Beside the label of an item, where those of inner fields stand */
  | { readonly kind: 'beside'; readonly axis: ShownAxis; readonly level: number }
  | { readonly kind: 'value'; readonly row: number; readonly col: number }

export interface PivotLabel {
  readonly kind: 'item' | 'subtotal'
  readonly axis: ShownAxis
  readonly line: PivotLineJson
  readonly level: number
  /** levels to the left of it that have their labels in the same column */
  readonly indent: number
  /** The line before has the same label. */
  readonly isRepeated: boolean
  readonly isShown: boolean
}

/**
 * Says where in a pivot table something stands. Rows and columns count from the table's corner. The column
 * headers lie above, the row labels to the left, the values in the rest.
 */
export class PivotCellLayout {
  /** columns of row labels */
  readonly labelWidth: number
  /** rows of column headers */
  readonly headerHeight: number
  readonly height: number
  readonly width: number
  readonly #table: ShownPivotTable
  /** Above the headers, the columns have a row that names them. */
  readonly #hasColCaption: boolean
  /** The classic layout keeps the first row free for fields of columns. */
  readonly #hasFreeRow: boolean

  constructor(table: ShownPivotTable) {
    const { row, col, dataFields } = table
    const hasData = dataFields.length > 0
    const showsValuesRow = table.json.styles?.showValuesRow ?? false
    this.#table = table
    this.#hasColCaption = col.levelCount > 0 && !(col.hasOnlyValues() && !showsValuesRow)
    this.#hasFreeRow = Boolean(table.json.styles?.isClassic) && col.levelCount === 0
    this.headerHeight =
      col.levelCount +
      Number(this.#hasColCaption || col.levelCount === 0) +
      Number(this.#hasFreeRow)
    // Without fields along the rows, the name of the data field still has a column before the values.
    this.labelWidth = row.labelCount || (dataFields.length === 1 && col.levelCount > 0 ? 1 : 0)
    this.height = this.headerHeight + (row.levelCount > 0 ? row.lines.length : Number(hasData))
    this.width = this.labelWidth + (countValueColumns(col) || Number(hasData))
  }

  /** Undefined for a cell that is always empty */
  findContent(row: number, col: number): PivotCellContent | undefined {
    const { row: rowAxis, col: colAxis } = this.#table
    const line = row - this.headerHeight
    const place = col - this.labelWidth
    if (row >= this.height || col >= this.width) return undefined
    if (this.#isOnlyDataName(row, col)) return { kind: 'dataName' }
    if (line >= 0) {
      if (place >= 0) return { kind: 'value', row: line, col: place }
      return rowAxis.levelCount > 0 ? findLabel(rowAxis, line, col) : undefined
    }
    if (place < 0) {
      const isCaption = line === -1 && rowAxis.levelCount > 0
      return isCaption ? { kind: 'caption', axis: rowAxis, isShown: place === -1 } : undefined
    }
    if (colAxis.levelCount === 0) return undefined
    if (!this.#hasColCaption) return findLabel(colAxis, place, row)
    return row === 0
      ? { kind: 'caption', axis: colAxis, isShown: place === 0 }
      : findLabel(colAxis, place, row - 1)
  }

  /** A table with one data field says in a corner which. */
  #isOnlyDataName(row: number, col: number): boolean {
    const { row: rows, col: cols, dataFields } = this.#table
    if (dataFields.length !== 1) return false
    if (this.#hasFreeRow) return row === 0 && col === 0
    if (rows.levelCount > 0 && cols.levelCount === 0) return row === 0 && col === this.width - 1
    if (cols.levelCount > 0 && rows.levelCount === 0) return row === this.height - 1 && col === 0
    return row === 0 && col === 0
  }
}

/** One of the cells that say what a line is about. */
function findLabel(axis: ShownAxis, at: number, place: number): PivotCellContent | undefined {
  const line = axis.lines[at]
  if (!line || line.type === 'grand') return { kind: 'grand', axis, line, isFirst: place === 0 }
  const lastLevel = line.items.length - 1
  const first = axis.labelPlaces.indexOf(place)
  const level = Math.min(lastLevel, axis.labelPlaces.lastIndexOf(place))
  if (axis.fieldIds[level] === undefined) return undefined
  if (first > level && place > 0) return { kind: 'beside', axis, level }

  const isSubtotal = axis.isSubtotal(line) && level === lastLevel
  const isRepeated = !isSubtotal && axis.repeatsLabel(at, level)
  return {
    kind: isSubtotal ? 'subtotal' : 'item',
    axis,
    line,
    level,
    isRepeated,
    indent: Math.max(0, level - first),
    isShown: !isRepeated || (axis.fields[level]?.repeatsLabels ?? false),
  }
}

/** One for each line, but enough for the names of the fields, which stand side by side unless they share a cell. */
function countValueColumns(axis: ShownAxis): number {
  const { levelCount, lines } = axis
  const isCompact = axis.fields.some((_, level) => axis.isCompact(level))
  return Math.max(lines.length, isCompact ? 1 : levelCount)
}
