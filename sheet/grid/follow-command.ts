import type { CommandRecord } from '../editing/commands/command-map.ts'
import type { Axis } from '../range/coord.ts'
import { createMoveSections } from '../range/move-sections.ts'
import { SheetRange } from '../range/sheet-range.ts'
import type { HookRunner } from './hooks/grid-hooks.ts'
import type { GridSelections } from './selection/selections.ts'

/** A grid whose selection follows the workbook. */
export interface SelectingGrid extends HookRunner {
  /** Of the sheet that is shown. */
  readonly sheetId: string | undefined
  readonly selections: GridSelections
}

interface LineChange {
  readonly axis: Axis
  readonly isInserted: boolean
  readonly hook: 'afterCreateRow' | 'afterCreateCol' | 'afterRemoveRow' | 'afterRemoveCol'
}

const lineChanges = {
  insert_row: { axis: 'row', isInserted: true, hook: 'afterCreateRow' },
  insert_col: { axis: 'col', isInserted: true, hook: 'afterCreateCol' },
  remove_row: { axis: 'row', isInserted: false, hook: 'afterRemoveRow' },
  remove_col: { axis: 'col', isInserted: false, hook: 'afterRemoveCol' },
} as const satisfies Readonly<Record<string, LineChange>>

/**
 * Runs the grid's hooks for lines that came, went or moved, and lets the selection follow a change of the workbook. After
 * one that was made here (`isLocal`), the selection has followed inserted and removed lines already.
 */
export function followCommand(grid: SelectingGrid, record: CommandRecord, isLocal: boolean): void {
  switch (record.cmd) {
    case 'compound':
      for (const part of record.actions) followCommand(grid, part, isLocal)
      break
    case 'insert_row':
    case 'insert_col':
    case 'remove_row':
    case 'remove_col': {
      const { cmd, id, index, amount } = record
      grid.runHooks(lineChanges[cmd].hook, id, index, amount)
      if (!isLocal && id === grid.sheetId) moveSelection(grid, lineChanges[cmd], index, amount)
      break
    }
    case 'move_row':
    case 'move_col': {
      const { cmd, id, start, amount1, amount2, isBackward } = record
      const sections = createMoveSections(start, amount1, amount2, isBackward)
      grid.runHooks('afterMoveLines', id, cmd === 'move_row' ? 'row' : 'col', sections)
      break
    }
    case 'unmerge':
      if (record.id === grid.sheetId) splitHighlight(grid, SheetRange.fromArray(record.range))
  }
}

function moveSelection(
  grid: SelectingGrid,
  { axis, isInserted }: LineChange,
  index: number,
  amount: number,
): void {
  const selection = grid.selections.multiSelections
  const former = selection.getHighlightRange()?.clone()
  if (isInserted) selection.onCreateRowCol(axis, index, amount)
  else selection.onRemoveRowCol(axis, index, amount)
  const highlight = selection.getHighlightRange()
  if (!highlight) {
    if (former) grid.runHooks('afterDeselect')
  } else if (!former?.isEqual(highlight)) {
    grid.runHooks('updatePeerSelection', highlight)
  }
}

/** The first of the cells that were one is active from now on. */
function splitHighlight({ selections }: SelectingGrid, unmerged: SheetRange): void {
  const { multiSelections } = selections
  const highlight = multiSelections.getHighlightRange()
  if (highlight?.overlaps(unmerged)) multiSelections.setHighlight(highlight.getTopLeftCorner())
}
