import type { CommandRecord } from '../bridge/data-bridge-base.ts'
import type { Axis } from '../model/range/coord.ts'
import { createMoveSections } from '../model/range/move-sections.ts'
import { SheetRange } from '../model/range/sheet-range.ts'
import type { RangeJson } from '../model/workbook/snapshot.ts'
import type { GridInstance } from './grid-instance.ts'

interface LineChange {
  readonly axis: Axis
  readonly isInserted: boolean
  readonly hook: 'afterCreateRow' | 'afterCreateCol' | 'afterRemoveRow' | 'afterRemoveCol'
}

/** Two neighbouring blocks of lines that have changed places */
interface MovedLines {
  readonly start: number
  readonly amount1: number
  readonly amount2: number
  readonly isBackward: boolean
}

const lineChanges = new Map<string, LineChange>([
  ['insert_row', { axis: 'row', isInserted: true, hook: 'afterCreateRow' }],
  ['insert_col', { axis: 'col', isInserted: true, hook: 'afterCreateCol' }],
  ['remove_row', { axis: 'row', isInserted: false, hook: 'afterRemoveRow' }],
  ['remove_col', { axis: 'col', isInserted: false, hook: 'afterRemoveCol' }],
])

/** Lets the selection follow a change of the workbook. One made here has moved it already. */
export function followCommand(hot: GridInstance, record: CommandRecord, isLocal: boolean): void {
  const { cmd, id } = record
  if (cmd === 'compound') {
    for (const part of record.actions as CommandRecord[]) followCommand(hot, part, isLocal)
    return
  }
  const change = lineChanges.get(cmd)
  if (change) {
    const [index, amount] = [record.index as number, record.amount as number]
    hot.runHooks(change.hook, id!, index, amount)
    if (!isLocal && id === hot.sheetId) moveSelection(hot, change, index, amount)
  } else if (cmd === 'move_row' || cmd === 'move_col') {
    const { start, amount1, amount2, isBackward } = record as CommandRecord & MovedLines
    const sections = createMoveSections(start, amount1, amount2, isBackward)
    hot.runHooks('afterMoveLines', id!, cmd === 'move_row' ? 'row' : 'col', sections)
  } else if (cmd === 'unmerge' && id === hot.sheetId) {
    splitHighlight(hot, SheetRange.fromArray(record.range as RangeJson))
  }
}

function moveSelection(
  hot: GridInstance,
  { axis, isInserted }: LineChange,
  index: number,
  amount: number,
): void {
  const selection = hot.selections.multiSelections
  const former = selection.getHighlightRange()?.clone()
  if (isInserted) selection.onCreateRowCol(axis, index, amount)
  else selection.onRemoveRowCol(axis, index, amount)
  const highlight = selection.getHighlightRange()
  if (!highlight) {
    if (former) hot.runHooks('afterDeselect')
  } else if (!former?.isEqual(highlight)) {
    hot.runHooks('updatePeerSelection', highlight)
  }
}

/** The first of the cells that were one is active from now on. */
function splitHighlight({ selections }: GridInstance, unmerged: SheetRange): void {
  const { multiSelections } = selections
  const highlight = multiSelections.getHighlightRange()
  if (highlight?.overlaps(unmerged)) multiSelections.setHighlight(highlight.getTopLeftCorner())
}
