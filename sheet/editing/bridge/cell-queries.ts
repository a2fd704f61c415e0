import { pick } from 'es-toolkit'
import type { CellTextState } from '../../cell/cell-text-desc.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { FillData, FillDirection } from '../../model/plugin/editing-plugins.ts'
import type { HyperlinkJson, RangeJson } from '../../model/workbook/snapshot.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import type { Coord } from '../../range/coord.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { createMatrix, type Matrix } from '../../shared/matrix.ts'
import { toPlainValue } from '../commands/command-record.ts'
import type { CopiedBlock } from '../plugins/copied-block.ts'
import type { FillPlugin } from '../plugins/fill-plugin.ts'
import type { SortPlugin } from '../plugins/sort-plugin.ts'

/*
 * What cells hold and look like. For a sheet that doesn't exist, links and computed styles are those of empty cells, and
 * all other answers are empty.
 */

/**
 * What can be asked for or left out. `rows`, `left` and `isCut` always come along, and merged cells are only known for a
 * target (`getMergedCellFormatChanges`).
 */
type FillPart = Exclude<keyof CopiedBlock, 'rows' | 'left' | 'isCut' | keyof MergeChanges>
type MergeChanges = Pick<FillData, 'mergedBorders' | 'mergeRanges'>

/** What can be asked about a cell */
export interface CellAnswers {
  /** Rich text as its JSON */
  readonly v: unknown
  /** What it shows */
  readonly renderDesc: CellTextState | undefined
  readonly link: HyperlinkJson | undefined
  /** Index of its style; null where nothing is stored for the cell. */
  readonly xf: number | null
  readonly formulaValue: unknown
}

const cellReaders: {
  readonly [Key in keyof CellAnswers]: (sheet: Sheet, row: number, col: number) => CellAnswers[Key]
} = {
  v: (sheet, row, col) => toPlainValue(sheet.getDataAtCell(row, col)),
  renderDesc: (sheet, row, col) => sheet.getCellTextDesc(row, col)?.getState(),
  link: (sheet, row, col) => sheet.getCellProperty(row, col, 'link')?.toJSON(),
  xf: (sheet, row, col) => sheet.getCellModel(row, col)?.xfId ?? null,
  formulaValue: (sheet, row, col) => sheet.getCellFormulaValue(row, col),
}

export function mapRange<Value>(
  from: Coord,
  to: Coord,
  read: (row: number, col: number) => Value,
): Matrix<Value> {
  const rows = Math.max(0, to.row - from.row + 1)
  const cols = Math.max(0, to.col - from.col + 1)
  return createMatrix(rows, cols, (i, j) => read(from.row + i, from.col + j))
}

/** Values; rich texts as their JSON */
export function getRangeData(
  workbook: Workbook,
  id: string,
  from: Coord,
  to: Coord,
): Matrix<unknown> {
  const sheet = workbook.getSheetById(id)
  if (!sheet) return []
  return mapRange(from, to, (row, col) => toPlainValue(sheet.getDataAtCell(row, col)))
}

/** The style that each cell has of its own, without that of its row, column or sheet */
export function getRangeStyle(workbook: Workbook, id: string, from: Coord, to: Coord) {
  const sheet = workbook.getSheetById(id)
  if (!sheet) return []
  return mapRange(from, to, (row, col) => sheet.getCellStyle(row, col)?.toStyleJSON() ?? null)
}

/** How each cell looks in the end */
export function getRangeComputedStyle(workbook: Workbook, id: string, from: Coord, to: Coord) {
  const sheet = workbook.getSheetById(id)
  const styles = workbook.getStyleManager()
  return mapRange(from, to, (row, col) =>
    (sheet?.getComputedCellStyle(row, col) ?? styles.getDefaultStyle()).toStyleJSON(),
  )
}

export function getRangeRenderedTexts(
  workbook: Workbook,
  id: string,
  from: Coord,
  to: Coord,
): Matrix<string> {
  return workbook.getSheetById(id)?.getRangeTexts(SheetRange.fromRange({ from, to })) ?? []
}

export function getRangeHyperlink(workbook: Workbook, id: string, from: Coord, to: Coord) {
  const sheet = workbook.getSheetById(id)
  return mapRange(from, to, (row, col) => {
    return sheet?.getCellProperty(row, col, 'link')?.toJSON() ?? null
  })
}

/** Only what is asked for is worked out. Unknown keys are left out. */
export function getRangeCellByKey<Key extends keyof CellAnswers>(
  workbook: Workbook,
  id: string,
  from: Coord,
  to: Coord,
  keys: readonly Key[],
): Matrix<Pick<CellAnswers, Key>> {
  const sheet = workbook.getSheetById(id)
  if (!sheet) return []
  const known = keys.filter(key => Object.hasOwn(cellReaders, key))
  return mapRange(from, to, (row, col) => {
    const answers = known.map(key => [key, cellReaders[key](sheet, row, col)])
    return Object.fromEntries(answers) as Pick<CellAnswers, Key>
  })
}

export function getNonEmptyNeighborRange(
  workbook: Workbook,
  id: string,
  range: RangeJson,
): RangeJson | null {
  return workbook.getSheetById(id)?.getNonEmptyNeighborRange(range) ?? null
}

/**
 * What cells hold, to be filled into others: only the parts that are asked for. With "cut" as its source, the block
 * keeps its formulas as they are. `_direction` is part of the promised call, and makes no difference here.
 */
export function getAutofillObject(
  workbook: Workbook,
  id: string,
  from: Coord,
  to: Coord,
  parts: readonly FillPart[],
  _direction: FillDirection | undefined,
  skipsFiltered: boolean,
  source = 'edit',
): FillData | null {
  const sheet = workbook.getSheetById(id)
  const plugin = sheet?.getPlugin('orliAutofill') as FillPlugin | undefined
  if (!sheet || !plugin) return null
  const isSkipped = (row: number) => skipsFiltered && sheet.isFilteredRow(row)
  const range = SheetRange.fromRange({ from, to })
  const { rows, left, isCut, ...block } = plugin.getAutofillData(range, isSkipped, source)
  return { ...pick(block, parts), rows, left, isCut } as FillData
}

export function getRowOrder(
  workbook: Workbook,
  id: string,
  ...args: Parameters<SortPlugin['getRowOrder']>
) {
  const plugin = workbook.getSheetById(id)?.getPlugin('orliSort') as SortPlugin | undefined
  return plugin?.getRowOrder(...args) ?? null
}
