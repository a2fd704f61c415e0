import type { Axis } from '../../range/coord.ts'
import type { Sheet } from '../cells/sheet.ts'
import type { Worksheet } from '../cells/worksheet.ts'
import {
  getStyleTypeSetter,
  type StyleType,
  type StyleValue,
  type StyleValues,
  toStoredValue,
} from './cell-style-setters.ts'
import { setDimensionStyles } from './dimension-styles.ts'
import { ExplicitCells } from './explicit-cells.ts'
import type { CellStyleChange, CellStyleRow, LineStyleRow } from './style-changes.ts'

/** Is given what a change did, in place of the sheet's hooks. */
export type StyleCollector = (
  changes: readonly CellStyleChange[],
  /** Cells that looked so already. */
  unchanged: readonly (readonly [row: number, col: number, value: unknown])[],
) => void

type CellStyleArgs<Type extends StyleType> = [
  cells: readonly CellStyleRow<StyleValues[Type]>[],
  replace?: boolean,
  source?: string,
  collector?: StyleCollector,
]

/**
 * Changes the look of cells, of whole rows and columns and of the sheet, and tells the sheet's hooks the
 * old and the new values, from which the change can be undone.
 */
export class StyleSetter {
  readonly sheet: Sheet

  constructor(sheet: Sheet) {
    this.sheet = sheet
  }

  setStyleByType(
    type: StyleType,
    cells: readonly CellStyleRow[],
    replace = false,
    source = '',
    collector?: StyleCollector,
  ): void {
    const mapValue = (value: StyleValue) => toStoredValue(type, value)
    this.styleSetter(type, mapValue, cells, replace, source, collector)
  }

  setFont(...args: CellStyleArgs<'Font'>): void {
    this.setStyleByType('Font', ...args)
  }

  setFill(...args: CellStyleArgs<'Fill'>): void {
    this.setStyleByType('Fill', ...args)
  }

  setAlignment(...args: CellStyleArgs<'Alignment'>): void {
    this.setStyleByType('Alignment', ...args)
  }

  setBorder(...args: CellStyleArgs<'Border'>): void {
    this.setStyleByType('Border', ...args)
  }

  setFormat(...args: CellStyleArgs<'Format'>): void {
    this.setStyleByType('Format', ...args)
  }

  setQuotePrefix(...args: CellStyleArgs<'QuotePrefix'>): void {
    this.setStyleByType('QuotePrefix', ...args)
  }

  /** As `setStyleByType`, with another way, or none, to bring values into the form that styles have them in. */
  styleSetter(
    type: StyleType,
    mapValue: ((value: StyleValue) => StyleValue) | undefined,
    cells: readonly CellStyleRow[],
    replace = false,
    source = '',
    collector?: StyleCollector,
  ): void {
    const { sheet } = this
    const setStyle = getStyleTypeSetter(type)
    const styles = sheet.getStyleManager()
    const worksheet = sheet.getDataModel()
    const changes: CellStyleChange[] = []
    const unchanged: (readonly [number, number, unknown])[] = []
    for (const [row, col, given] of cells) {
      const value = mapValue ? mapValue(given) : given
      const xf = worksheet.getCell(row, col)?.xfId ?? worksheet.getEmptyXf(row, col)
      // The default style has nothing that null could clear.
      const change = xf === 0 && value === null ? undefined : setStyle(styles, xf, value, replace)
      if (!change || change.newXf === xf) {
        unchanged.push([row, col, change ? change.old : value])
        continue
      }
      const { newXf, old, now } = change
      changes.push([row, col, old, now])
      sheet.setCellXf(row, col, newXf)
    }
    if (collector) {
      collector(changes, unchanged)
      return
    }
    if (changes.length === 0) return
    sheet.runHooks(`after${type}Change`, changes, replace, source)
    if (type === 'Alignment') this.onAlignmentChanged(cells.map(([, , value]) => value))
  }

  /** `explicitCells` have a value of their own, such as the former one when a change is undone. */
  setRowStyle(
    type: StyleType,
    rows: readonly LineStyleRow[],
    replace?: boolean,
    explicitCells?: readonly CellStyleRow[] | null,
    source?: string,
  ): void {
    this.#setLineStyle('row', type, rows, replace, explicitCells, source)
  }

  setColStyle(
    type: StyleType,
    cols: readonly LineStyleRow[],
    replace?: boolean,
    explicitCells?: readonly CellStyleRow[] | null,
    source?: string,
  ): void {
    this.#setLineStyle('col', type, cols, replace, explicitCells, source)
  }

  /** Rows, columns and cells that are named have values of their own. */
  setGlobalStyle(
    type: StyleType,
    value: StyleValue | undefined,
    replace = false,
    rows?: readonly LineStyleRow[] | null,
    cols?: readonly LineStyleRow[] | null,
    explicitCells?: readonly CellStyleRow[] | null,
    source = '',
  ): void {
    if (value === undefined) return
    const { sheet } = this
    const worksheet = sheet.getDataModel()
    const rowValues = new Map(rows)
    const colValues = new Map(cols)
    const getValue = (row: number, col: number) => {
      if (rowValues.has(row)) return rowValues.get(row)
      return colValues.has(col) ? colValues.get(col) : value
    }

    const cells = new ExplicitCells(explicitCells)
    worksheet.forEachCellModel((_, row, col) => {
      const wanted = getValue(row, col)
      if (wanted !== undefined) cells.add(row, col, wanted)
    })
    const cellChanges = this.#keepApart(type, cells.rows, replace, source)

    worksheet.rowInfos.forEach((info, row) => {
      if (info?.s !== undefined && !rowValues.has(row)) rowValues.set(row, value)
    })
    // Every record of a column holds the sheet's style, which it would otherwise keep.
    worksheet.colInfos.forEach((info, col) => {
      if (info && !colValues.has(col)) colValues.set(col, value)
    })
    const rowChanges = setDimensionStyles(sheet, 'row', type, [...rowValues], replace)
    const colChanges = setDimensionStyles(sheet, 'col', type, [...colValues], replace)

    const old = this.#setSheetStyle(type, value, replace)
    const affected = { rowChanges, colChanges, cellChanges }
    sheet.runHooks('afterGlobalStyleChange', type, [old, value], replace, affected, source)
    if (type === 'Alignment') this.onAlignmentChanged([value])
  }

  /** Gives the old value. */
  #setSheetStyle(type: StyleType, value: StyleValue, replace: boolean): unknown {
    const { sheet } = this
    const wanted = toStoredValue(type, value)
    const xf = sheet.getDataModel().getGlobalXf()
    const change = getStyleTypeSetter(type)(sheet.getStyleManager(), xf, wanted, replace)
    // Nothing to change means that the sheet looked so already.
    if (!change) return wanted
    sheet.setGlobalStyle(change.newXf)
    return change.old
  }

  /** A reading order among the new values is a sign of right-to-left data. */
  onAlignmentChanged(values: readonly unknown[]): void {
    const hasOrder = (value: unknown) =>
      typeof value === 'object' && value !== null && 'readingOrder' in value && value.readingOrder
    if (values.some(hasOrder)) this.sheet.getWorkbook().getNotifier()?.onRtlDataAdded()
  }

  #setLineStyle(
    axis: Axis,
    type: StyleType,
    lines: readonly LineStyleRow[],
    replace = false,
    explicitCells?: readonly CellStyleRow[] | null,
    source = '',
  ): void {
    // Commands of other people run unchecked, and may lack the list.
    if (!Array.isArray(lines)) return
    const { sheet } = this
    const cells = new ExplicitCells(explicitCells)
    for (const [index, value] of lines) {
      if (value !== undefined) cells.addLine(sheet.getDataModel(), axis, index, value)
    }
    const cellChanges = this.#keepApart(type, cells.rows, replace, source)
    const changes = setDimensionStyles(sheet, axis, type, lines, replace)
    if (axis === 'row') dropNeedlessStyles(sheet.getDataModel(), lines)
    const hook = axis === 'row' ? 'afterRowStyleChange' : 'afterColStyleChange'
    sheet.runHooks(hook, type, changes, replace, { cellChanges }, source)
    if (type === 'Alignment') this.onAlignmentChanged(lines.map(([, value]) => value))
  }

  /** Cells that look as their line or sheet does must not take on its new look, so they are made. */
  #keepApart(
    type: StyleType,
    cells: readonly CellStyleRow[],
    replace: boolean,
    source: string,
  ): CellStyleChange[] {
    const all: CellStyleChange[] = []
    this.setStyleByType(type, cells, replace, source, (changes, unchanged) => {
      for (const change of changes) all.push(change)
      for (const [row, col, same] of unchanged) {
        all.push([row, col, same, same])
        this.sheet.getOrCreateCell(row, col)
        this.sheet.notifyCellChanges(row, col)
      }
    })
    return all
  }
}

/** A row needs no style of its own while every column looks so by itself. */
function dropNeedlessStyles(worksheet: Worksheet, rows: readonly LineStyleRow[]): void {
  const sheetStyle = worksheet.getGlobalXf()
  if (worksheet.colInfos.some(info => (info?.s ?? sheetStyle) !== sheetStyle)) return
  for (const [row] of rows) {
    if (worksheet.getRowInfo(row)?.s === sheetStyle) worksheet.updateRowAttr(row, 's', undefined)
  }
}
