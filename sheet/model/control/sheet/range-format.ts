import { isDefined } from '#common/is-defined.ts'
import type { SheetRange } from '../../../range/sheet-range.ts'
import type { Sheet } from '../../cells/sheet.ts'
import type { LineSize } from '../../plugin/editing-plugins.ts'
import type { RestoreData } from '../../plugin/restore-data.ts'
import type { StyleValues } from '../../style/cell-style-setters.ts'
import type { BorderList } from '../../style/part-records.ts'
import type { CellStyleRow } from '../../style/style-changes.ts'
import type { StyleSetter } from '../../style/style-setter.ts'

type Matrix<Value> = readonly (readonly (Value | null | undefined)[] | null | undefined)[]

/** How the cells of a range look, by row and column from its top left corner. */
export interface RangeFormat {
  readonly font?: Matrix<NonNullable<StyleValues['Font']>>
  readonly fill?: Matrix<NonNullable<StyleValues['Fill']>>
  readonly alignment?: Matrix<NonNullable<StyleValues['Alignment']>>
  readonly border?: Matrix<{ readonly b?: BorderList | null }>
  readonly numberFormat?: Matrix<{ readonly fc?: string | null }>
  readonly quotePrefix?: Matrix<boolean>
  readonly rowHeight?: LineSize
  readonly colWidth?: LineSize
}

/** Whether no cell of the range, stored or not, looks other than the default: there is nothing to clear. */
export function isUnstyled(sheet: Sheet, range: SheetRange): boolean {
  const worksheet = sheet.getDataModel()
  const cols = range.listCols()
  return range.listRows().every(row => {
    const cells = worksheet.getRow(row)
    return cols.every(col => (cells?.getCell(col)?.xfId ?? worksheet.getEmptyXf(row, col)) === 0)
  })
}

/** One entry for each cell of the range; what the matrix lacks is null. */
export function toCellRows<Value, Wanted>(
  range: SheetRange,
  matrix: Matrix<Value> | undefined,
  convert: (value: Value) => Wanted | undefined,
): CellStyleRow<Wanted | null>[] {
  const { row: top, col: left } = range.getTopLeftCorner()
  return Array.from(range.iterateCoords(), ({ row, col }) => {
    const value = matrix?.[row - top]?.[col - left]
    return [row, col, (isDefined(value) ? convert(value) : null) ?? null]
  })
}

/** Gives cells these looks in place of what they had. Parts of a look that aren't listed stay. */
export function replaceCellStyles(
  styles: StyleSetter,
  format: NonNullable<RestoreData['format']>,
  source: string | undefined,
): void {
  const replace = true
  styles.setFont(format.font ?? [], replace, source)
  styles.setFill(format.fill ?? [], replace, source)
  styles.setAlignment(format.alignment ?? [], replace, source)
  styles.setBorder(format.border ?? [], replace, source)
  styles.setFormat(format.numberFormat ?? [], replace, source)
  styles.setQuotePrefix(format.quotePrefix ?? [], replace, source)
}

/**
 * Gives the range exactly this look: where the format says nothing of a part, cells get the default back. Only line sizes
 * that are missing stay as they are.
 */
export function setRangeFormat(
  styles: StyleSetter,
  range: SheetRange,
  format: RangeFormat,
  source: string | undefined,
): void {
  const copy = <Value>(value: Value) => structuredClone(value)
  const quotePrefixes = toCellRows(range, format.quotePrefix, Boolean)
  const cells = {
    font: toCellRows(range, format.font, copy),
    fill: toCellRows(range, format.fill, copy),
    alignment: toCellRows(range, format.alignment, copy),
    border: toCellRows(range, format.border, ({ b }) => copy(b)),
    numberFormat: toCellRows(range, format.numberFormat, ({ fc }) => fc),
    quotePrefix: quotePrefixes.map(([row, col, value]) => [row, col, value ?? false] as const),
  }
  replaceCellStyles(styles, cells, source)
  const [top, left, bottom, right] = range.toArray()
  const { sheet } = styles
  if (format.rowHeight !== undefined) {
    sheet.getRowResizePlugin()?.applyResizeChange(top, bottom, format.rowHeight)
  }
  if (format.colWidth !== undefined) {
    sheet.getColResizePlugin()?.applyResizeChange(left, right, format.colWidth)
  }
}
