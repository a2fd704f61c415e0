/*
 * Works out the value for each cell of a fill target. Without a direction the block's values are
 * repeated; with one, each row or column of the block becomes a series that is asked for the
 * places beyond its ends. Formulas are then shifted from their source cell to the new one, unless
 * the block was cut.
 */
import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import type { CellValue } from '../../model/cells/cell-model.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { CopiedBlock } from './copied-block.ts'
import { copyFormula } from './copied-formula.ts'
import { continueSeries, type Series } from './fill-series.ts'
import type { FillTarget } from './fill-target.ts'

/** What the cells of the target are to hold: the values of the block again, or where it is filled on, what follows them. */
export function listFilledValues(
  sheet: Sheet,
  target: FillTarget,
  { data = [], rows = [], left = 0, isCut, format }: Partial<CopiedBlock>,
): [row: number, col: number, value: CellValue][] {
  const { direction } = target
  const isAcross = direction === 'left' || direction === 'right'
  const isBackward = direction === 'left' || direction === 'up'
  const [height, width] = [target.rows.length, target.cols.length]
  const series = direction ? listSeries(data, format, isAcross) : []
  const merges = sheet.getMergePlugin()
  return target.rows.flatMap((row, y) =>
    target.cols.map((col, x): [number, number, CellValue] => {
      const sourceRow = target.rowOfBlock(y, data.length)
      const line = data[sourceRow] ?? []
      const sourceCol = target.colOfBlock(x, line.length)
      const length = isAcross ? line.length : data.length
      const [along, size] = isAcross ? [x, width] : [y, height]
      // Places count from the block's first value. Filling 1, 2, 3 down, the first new row asks
      // for place 0 + 3 and gets 4. Filling 1, 2 up over two rows asks for -2 and -1 and gets -1
      // and 0.
      const value = direction
        ? series[isAcross ? sourceRow : sourceCol]!(isBackward ? along - size : along + length)
        : (line[sourceCol] ?? null)
      if (isCut) return [row, col, value]
      if (merges?.isMergeHidden(row, col)) return [row, col, null]
      // A repeated series gives the value of this same source cell, so a formula is shifted by the
      // right distance: `=A1` from row 0 becomes `=A3` in row 2. Without `rows` the row counts as
      // its own source.
      const from = { row: rows[sourceRow] ?? row, col: left + sourceCol }
      return [row, col, copyFormula(value, from, { row, col })]
    }),
  )
}

/** The series that each row of the block goes on with, or each column */
function listSeries(
  data: CopiedBlock['data'],
  format: CopiedBlock['format'] | undefined,
  isAcross: boolean,
): Series[] {
  // The first cell of a line decides for all of it, which is enough, as `continueSeries` asks for
  // dates just where a line has a single value.
  const isDate = (row: number, col: number) =>
    NumberFormatter.isDate(format?.numberFormat?.[row]?.[col]?.fc ?? '')
  if (isAcross) return data.map((line, row) => continueSeries(line, isDate(row, 0)))
  const columns = (data[0] ?? []).map((_, col) => data.map(line => line[col] ?? null))
  return columns.map((line, col) => continueSeries(line, isDate(0, col)))
}
