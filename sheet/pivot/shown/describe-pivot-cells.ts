import {
  defaultPivotCellMeta,
  type PivotCellMeta,
  type PivotFilterButton,
  type PivotFoldButton,
} from '../../cell/pivot-cell-meta.ts'
import {
  DEFAULT_PIVOT_PART_STYLES,
  PivotStyleBuilder,
  PivotStylePart,
} from '../../paint/pivot-styles.ts'
import { type PivotLineJson, VALUES_FIELD_ID } from '../pivot-json.ts'
import type { PivotLineAxis, ShownAxis } from './shown-axis.ts'
import type { ShownPivotTable } from './shown-pivot-table.ts'

/** What a cell says. Stored tables have the text in the cell; others make it from this. */
export type PivotCellContent =
  /** The name of the only data field. */
  | { readonly kind: 'dataName' }
  | { readonly kind: 'caption'; readonly axis: PivotLineAxis }
  | { readonly kind: 'grand'; readonly line: PivotLineJson }
  | {
      readonly kind: 'subtotal' | 'item'
      readonly axis: PivotLineAxis
      readonly line: PivotLineJson
      readonly level: number
      /** Whether the text shows, rather than standing in the line before. */
      readonly isShown: boolean
    }
  | { readonly kind: 'value'; readonly row: number; readonly col: number; readonly data: number }

export interface DescribedCell {
  readonly meta: PivotCellMeta
  /** Absent where the cell is empty. */
  readonly content?: PivotCellContent
}

/**
 * Says what each cell of a stored pivot table is. Rows and columns count from the table's corner. The
 * column headers lie above, the row labels to the left, the values in the rest.
 */
export class PivotCellDescriber {
  readonly #table: ShownPivotTable
  readonly #styles: PivotStyleBuilder
  /** columns of row labels */
  readonly #labelWidth: number
  /** rows of column headers */
  readonly #headerHeight: number
  readonly #rowCount: number
  /** columns of values */
  readonly #valueWidth: number
  /** Above the headers, the columns have a row that names them. */
  readonly #hasColCaption: boolean

  constructor(table: ShownPivotTable) {
    const { row, col, dataFields } = table
    const hasData = dataFields.length > 0
    const showsValuesRow = table.json.styles?.showValuesRow ?? false
    this.#table = table
    this.#hasColCaption = col.levelCount > 0 && !(col.hasOnlyValues() && !showsValuesRow)
    this.#headerHeight = col.levelCount + (this.#hasColCaption || col.levelCount === 0 ? 1 : 0)
    this.#labelWidth = row.labelCount || (dataFields.length === 1 && col.levelCount > 0 ? 1 : 0)
    this.#rowCount = row.levelCount > 0 ? row.lines.length : Number(hasData)
    this.#valueWidth = countValueColumns(col) || Number(hasData)
    this.#styles = this.#createStyles(row)
  }

  get height(): number {
    return this.#headerHeight + this.#rowCount
  }

  get width(): number {
    return this.#labelWidth + this.#valueWidth
  }

  /** The lines whose values a cell shows; below 0 where it shows none */
  findLines(row: number, col: number): { readonly row: number; readonly col: number } {
    return { row: row - this.#headerHeight, col: col - this.#labelWidth }
  }

  describeCell(row: number, col: number): DescribedCell {
    const { row: rowAxis, col: colAxis } = this.#table
    const line = row - this.#headerHeight
    const place = col - this.#labelWidth
    const isHeader = line < 0
    const isLabel = place < 0
    // Files may give a table more cells than its lines fill.
    if (line >= this.#rowCount || place >= this.#valueWidth) return { meta: defaultPivotCellMeta }
    if (this.#isOnlyDataName(row, col)) return this.#describeDataName(row, col)
    if (isHeader && isLabel) {
      const isCaption = line === -1 && rowAxis.levelCount > 0
      return isCaption
        ? this.#describeCaption(rowAxis, row, col, place === -1)
        : { meta: this.#plain(row, col) }
    }
    if (isHeader) {
      if (colAxis.levelCount === 0) return { meta: this.#plain(row, col) }
      if (!this.#hasColCaption) return this.#describeLabel(colAxis, row, col, place, row)
      if (row === 0) return this.#describeCaption(colAxis, row, col, place === 0)
      return this.#describeLabel(colAxis, row, col, place, row - 1)
    }
    if (!isLabel) return this.#describeValue(row, col, line, place)
    return rowAxis.levelCount > 0
      ? this.#describeLabel(rowAxis, row, col, line, col)
      : { meta: this.#plain(row, col) }
  }

  /** The name of a page field or, beside it, what is let through. */
  describePageCell(index: number, isValue: boolean): PivotCellMeta {
    const field = this.#table.pageFields[index]
    if (!field) return defaultPivotCellMeta
    const part = isValue ? PivotStylePart.PageFieldValues : PivotStylePart.PageFieldLabels
    const style = DEFAULT_PIVOT_PART_STYLES[part]
    const meta = {
      ...defaultPivotCellMeta,
      field: field.id,
      axis: 'page' as const,
      ...(style && { style }),
    }
    if (!isValue) return { ...meta, edit: 'FieldName' }
    const item = field.getOnlyVisibleValue()
    const filterBtn = toFilterButton(field.isFiltered)
    return { ...meta, edit: 'FilterItem', filterBtn, ...(item && { item }) }
  }

  #createStyles(rows: ShownAxis): PivotStyleBuilder {
    const last = rows.lines.findLastIndex(({ type }) => type !== 'grand')
    const grandCount = rows.levelCount > 0 ? rows.lines.length - 1 - last : 0
    const [width, height] = [this.#labelWidth, this.#headerHeight]
    const styles = new PivotStyleBuilder(width, this.#rowCount, height, grandCount)
    for (const [at, line] of rows.lines.entries()) {
      const level = line.items.length - 1
      const place = rows.labelPlaces[level]
      if (rows.isSubtotal(line) && place !== undefined) {
        styles.addRowSubtotal(height + at, place, level + 1)
      }
    }
    return styles
  }

  #plain(row: number, col: number, level = 0): PivotCellMeta {
    const style = this.#styles.createStyle(row, col, level)
    return { ...defaultPivotCellMeta, ...(style && { style }) }
  }

  /** A table with one data field says in a corner which. */
  #isOnlyDataName(row: number, col: number): boolean {
    const { row: rows, col: cols, dataFields } = this.#table
    if (dataFields.length !== 1) return false
    if (rows.levelCount > 0 && cols.levelCount === 0) {
      return row === 0 && col === this.#labelWidth + this.#valueWidth - 1
    }
    if (cols.levelCount > 0 && rows.levelCount === 0) {
      return row === this.#headerHeight + this.#rowCount - 1 && col === 0
    }
    return row === 0 && col === 0
  }

  #describeDataName(row: number, col: number): DescribedCell {
    const meta: PivotCellMeta = {
      ...this.#plain(row, col),
      field: this.#table.dataFields[0]!.id,
      rowSelect: col === 0,
      colSelect: true,
      edit: 'DataFieldName',
    }
    return { meta, content: { kind: 'dataName' } }
  }

  #describeCaption(axis: ShownAxis, row: number, col: number, isShown: boolean): DescribedCell {
    const meta = { ...this.#plain(row, col), axis: axis.name, colSelect: !isShown }
    if (!isShown) return { meta: { ...meta, edit: null } }
    const content = { kind: 'caption', axis: axis.name } as const
    if (axis.hasOnlyValues()) {
      return { meta: { ...meta, field: VALUES_FIELD_ID, edit: 'ValuesCaption' }, content }
    }
    const edit = axis.name === 'row' ? 'RowHeaderCaption' : 'ColumnHeaderCaption'
    return { meta: { ...meta, filterBtn: toFilterButton(axis.isFiltered()), edit }, content }
  }

  /** One of the cells that say what a line is about. */
  #describeLabel(
    axis: ShownAxis,
    row: number,
    col: number,
    at: number,
    place: number,
  ): DescribedCell {
    const isRow = axis.name === 'row'
    const line = axis.lines[at]
    if (!line || line.type === 'grand') {
      const isFirst = place === 0
      const hasText = line !== undefined && isFirst
      const meta: PivotCellMeta = {
        ...this.#plain(row, col),
        rowSelect: isRow && isFirst,
        colSelect: isRow || isFirst,
        edit: hasText && axis.valuesLevel < 0 ? 'GrandTotalCaption' : null,
      }
      return hasText ? { meta, content: { kind: 'grand', line } } : { meta }
    }
    const lastLevel = line.items.length - 1
    const first = axis.labelPlaces.indexOf(place)
    const level = Math.min(lastLevel, axis.labelPlaces.lastIndexOf(place))
    const fieldId = axis.fieldIds[level]
    if (fieldId === undefined) return { meta: this.#plain(row, col) }
    const meta = {
      ...this.#plain(row, col, isRow ? 0 : level + 1),
      field: fieldId,
      axis: axis.name,
    }
    if (first > level && place > 0) return { meta }

    const isValues = level === axis.valuesLevel
    const field = axis.fields[level]
    const sharedIndex = line.items[level] ?? -1
    const item = field?.getValue(sharedIndex)
    const isSubtotal = axis.isSubtotal(line) && level === lastLevel
    const isRepeated = !isSubtotal && axis.repeatsLabel(at, level)
    const canFold = line.type === 'data' && !isRepeated && axis.canFold(level)
    const hasLabel = isValues || item !== undefined
    const showsLabel = hasLabel && (!isRepeated || (field?.repeatsLabels ?? false))
    const labelMeta: PivotCellMeta = {
      ...meta,
      indent: Math.max(0, level - first),
      foldBtn: canFold ? toFoldButton(field?.isFolded(sharedIndex) ?? false) : 'None',
      rowSelect: isRow,
      colSelect: isRow || hasLabel,
      edit: chooseEdit(isValues, isSubtotal, axis.valuesLevel >= 0, showsLabel),
      ...(item && { item }),
    }
    const kind = isSubtotal ? 'subtotal' : 'item'
    return {
      meta: labelMeta,
      content: { kind, axis: axis.name, line, level, isShown: showsLabel },
    }
  }

  #describeValue(row: number, col: number, line: number, place: number): DescribedCell {
    const { row: rows, col: cols, dataFields } = this.#table
    const index = rows.lines[line]?.dataField ?? cols.lines[place]?.dataField
    const meta = this.#plain(row, col)
    if (dataFields.length === 0 || (dataFields.length > 1 && index === undefined)) return { meta }
    const data = index ?? 0
    return {
      meta: { ...meta, field: dataFields[data]?.fieldId ?? null, axis: 'data' },
      content: { kind: 'value', row: line, col: place, data },
    }
  }
}

function countValueColumns(axis: ShownAxis): number {
  const { levelCount, lines } = axis
  const isCompact = axis.fields.some((_, level) => axis.isCompact(level))
  return Math.max(lines.length, isCompact ? 1 : levelCount)
}

function toFilterButton(isFiltered: boolean): PivotFilterButton {
  return isFiltered ? 'Filtered' : 'Normal'
}

function toFoldButton(isFolded: boolean): PivotFoldButton {
  return isFolded ? 'Unfold' : 'Fold'
}

function chooseEdit(
  isValues: boolean,
  isSubtotal: boolean,
  hasValuesField: boolean,
  showsLabel: boolean,
): PivotCellMeta['edit'] {
  if (isValues) return 'DataFieldName'
  if (isSubtotal) return hasValuesField ? null : 'SubtotalCaption'
  return showsLabel ? 'ItemName' : null
}
