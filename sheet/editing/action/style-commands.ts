import type { StyleType } from '../../model/style/cell-style-setters.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import {
  createDimensionStyleCommand,
  createGlobalStyleCommand,
  createStyleCommand,
} from '../commands/cell-commands.ts'
import type { CellEntry, CommandRecord, LineEntry } from '../commands/command-record.ts'
import type { EditableSheet } from './edit-context.ts'

/** Whole rows, columns and sheets keep what a new style doesn't set. Commands have this as `revert`. */
export const replacesLook = false

export interface StyleRequest {
  readonly sheet: EditableSheet
  readonly ranges: readonly SheetRange[]
  readonly type: StyleType
  readonly value: unknown
  /** Single cells keep nothing of their old style. For all others, see `replacesLook`. */
  readonly overwrite?: boolean
  /** Rows to leave out. It makes no difference where whole columns or the sheet get the style. */
  readonly isSkipped?: (row: number) => boolean
  /** Only whole rows, columns and sheets: the caller sets other cells itself. */
  readonly skipCells?: boolean
}

/** How much of a sheet a range covers */
export type Extent = 'sheet' | 'rows' | 'cols' | 'cells'

export function extentOf(range: SheetRange, { rowCount, colCount }: EditableSheet): Extent {
  const isWide = range.getWidth() === colCount
  const isHigh = range.getHeight() === rowCount
  if (isWide && isHigh) return 'sheet'
  if (isWide) return 'rows'
  return isHigh ? 'cols' : 'cells'
}

/** Whole rows, columns and sheets get a style as such, so that no cell is made for it. */
export function buildStyleCommands({
  sheet,
  ranges,
  type,
  value,
  overwrite = false,
  isSkipped = () => false,
  skipCells = false,
}: StyleRequest): CommandRecord[] {
  const normal = ranges.map(range => range.clone().normalize())
  const ofExtent = (extent: Extent) => normal.filter(range => extentOf(range, sheet) === extent)
  if (ofExtent('sheet').length > 0) {
    return [createGlobalStyleCommand(sheet.id, type, value, replacesLook)]
  }
  const rows = ofExtent('rows')
    .flatMap(range => range.listRows())
    .filter(row => !isSkipped(row))
  const cols = ofExtent('cols').flatMap(range => range.listCols())
  const cells = skipCells ? [] : ofExtent('cells').flatMap(range => [...range.iterateCoords()])
  const toLines = (lines: readonly number[]) => lines.map((line): LineEntry => [line, value])
  const toCells = cells
    .filter(({ row }) => !isSkipped(row))
    .map(({ row, col }): CellEntry => [row, col, value])
  return [
    ...(rows.length > 0
      ? [createDimensionStyleCommand(sheet.id, 'row', type, toLines(rows), replacesLook)]
      : []),
    ...(cols.length > 0
      ? [createDimensionStyleCommand(sheet.id, 'col', type, toLines(cols), replacesLook)]
      : []),
    ...(toCells.length > 0 ? [createStyleCommand(sheet.id, type, toCells, overwrite)] : []),
  ]
}
