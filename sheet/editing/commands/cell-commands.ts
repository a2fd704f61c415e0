import type { FillData, FillDirection, FilledFormat } from '../../model/plugin/editing-plugins.ts'
import type { AppliedChanges } from '../../model/plugin/restore-data.ts'
import type { StyleType } from '../../model/style/cell-style-setters.ts'
import type { Axis } from '../../range/coord.ts'
import {
  type CellEntry,
  type CommandRecord,
  type LineEntry,
  type RangeInput,
  toPlainValue,
  toRangeArray,
} from './command-record.ts'

type Cells = readonly CellEntry[]
type Lines = readonly LineEntry[]

const toStyleName = (type: StyleType) => type.toLowerCase() as Lowercase<StyleType>
const toPlainCells = (changes: Cells) =>
  changes.map(([row, col, value]) => [row, col, toPlainValue(value)] as const)

export function createValueCommand(id: string, changes: Cells, source?: string): CommandRecord {
  return { cmd: 'value', id, changes: toPlainCells(changes), source }
}

/**
 * Tells others of values that were changed here. `nfRefs` has for each cell the place of its number format in `nfs`,
 * counted from 1, or 0 for the default.
 */
export function createCellValueCommand(
  id: string,
  changes: Cells,
  nfRefs: readonly number[],
  nfs: readonly string[],
): CommandRecord {
  return { cmd: 'value', id, changes: toPlainCells(changes), nfRefs, nfs }
}

/** Null in place of a text removes the note. */
export function createNoteCommand(
  id: string,
  changes: readonly CellEntry<string | null>[],
): CommandRecord {
  return { cmd: 'note', id, changes }
}

export function createFormatCommand(
  id: string,
  changes: readonly CellEntry<string | null>[],
  overwrite?: boolean,
  source?: string,
): CommandRecord {
  return { cmd: 'format', id, changes, overwrite, source }
}

/** `type` as the styles name it: "Font", "QuotePrefix" */
export function createStyleCommand(
  id: string,
  type: StyleType,
  changes: Cells,
  overwrite?: boolean,
  source?: string,
): CommandRecord<Lowercase<StyleType>> {
  return { cmd: toStyleName(type), id, changes, overwrite, source }
}

/** Styles whole rows or columns. `cellChanges` are cells in them that get a value of their own. */
export function createDimensionStyleCommand(
  id: string,
  dim: Axis,
  type: StyleType,
  changes: Lines,
  revert?: boolean,
  cellChanges?: Cells,
  source?: string,
): CommandRecord {
  const cmd = dim === 'row' ? 'row_style' : 'col_style'
  return { cmd, id, type: toStyleName(type), changes, revert, cellChanges, source }
}

export function createGlobalStyleCommand(
  id: string,
  type: StyleType,
  value: unknown,
  revert?: boolean,
  cellChanges?: Cells,
  rowChanges?: Lines,
  colChanges?: Lines,
  source?: string,
): CommandRecord {
  const changes = { rowChanges, colChanges, cellChanges }
  return { cmd: 'global_style', id, type: toStyleName(type), value, revert, ...changes, source }
}

export function createMergeCommand(id: string, merge: boolean, range: RangeInput): CommandRecord {
  return { cmd: merge ? 'merge' : 'unmerge', id, range: toRangeArray(range) }
}

export function createUnmergeOverlapsCommand(id: string, range: RangeInput): CommandRecord {
  return { cmd: 'unmerge_overlaps', id, range: toRangeArray(range) }
}

/**
 * References to the cells move along. With `applyData`, as an undo has it, they are put back to what it says instead,
 * so an empty one leaves them as they are.
 */
export function createMoveRangeCommand(
  id: string,
  source: RangeInput,
  target: RangeInput,
  clearMerge?: boolean,
  applyData?: AppliedChanges | null,
): CommandRecord {
  const ranges = { srcRange: toRangeArray(source), targetRange: toRangeArray(target) }
  return { cmd: 'move_range', id, ...ranges, clearMerge, ...(applyData ? { applyData } : {}) }
}

export function createClearRangeDataCommand(
  id: string,
  range: RangeInput,
  source?: string,
): CommandRecord {
  return { cmd: 'clear_range_data', id, range: toRangeArray(range), source }
}

export function createClearRangeRelatedCommand(
  id: string,
  range: RangeInput,
  clearMerge?: boolean,
  source?: string,
): CommandRecord {
  return { cmd: 'clear_range_related', id, range: toRangeArray(range), source, clearMerge }
}

/**
 * With `keepMovingPart` a reference that holds one edge of the source follows that edge. With `applyData` references are
 * restored, not moved.
 */
export function createMoveFormulaRangeCommand(
  id: string,
  source: RangeInput,
  targetSheetId: string,
  target: RangeInput,
  keepMovingPart = false,
  applyData?: AppliedChanges | null,
): CommandRecord {
  const ranges = {
    srcRange: toRangeArray(source),
    targetSheetId,
    targetRange: toRangeArray(target),
  }
  return { cmd: 'move_formula_range', id, ...ranges, keepMovingPart, applyData }
}

export function createRemoveFormulaRangeCommand(
  id: string,
  source: RangeInput,
  applyData?: AppliedChanges | null,
): CommandRecord {
  return { cmd: 'remove_formula_range', id, srcRange: toRangeArray(source), applyData }
}

function toPlainBlock(block: FillData): FillData {
  const { data } = block
  if (!Array.isArray(data)) return block
  const plain = data.map(row => (Array.isArray(row) ? row.map(toPlainValue) : row))
  return { ...block, data: plain }
}

export function createAutofillDataCommand(
  id: string,
  range: RangeInput,
  data: FillData,
  direction?: FillDirection,
  source?: string,
): CommandRecord {
  const block = { range: toRangeArray(range), data: toPlainBlock(data) }
  return { cmd: 'populate_autofill_data', id, ...block, direction, source }
}

export function createPasteAutofillDataCommand(
  id: string,
  range: RangeInput,
  data: FillData,
  expandFilter?: boolean,
  source?: string,
): CommandRecord {
  const block = { range: toRangeArray(range), data: toPlainBlock(data) }
  return { cmd: 'paste_autofill_data', id, ...block, expandFilter, source }
}

export function createAutofillNumberFormatCommand(
  id: string,
  range: RangeInput,
  fc: FilledFormat,
  direction?: FillDirection,
  source?: string,
): CommandRecord {
  return { cmd: 'autofill_number_format', id, range: toRangeArray(range), fc, direction, source }
}

/** `rowOrder` has the new place of each row of the range. */
export function createSortCommand(
  id: string,
  rowOrder: readonly number[],
  range: RangeInput,
  applyData?: unknown,
): CommandRecord {
  return { cmd: 'sort', id, rowOrder, range: toRangeArray(range), applyData }
}
