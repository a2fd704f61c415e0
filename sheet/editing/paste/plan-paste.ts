import type { CopyMark } from '../../grid/clipboard/copy-mark.ts'
import type { CopiedRange } from '../../grid/clipboard/copy-paste-plugin.ts'
import type { GridInstance } from '../../grid/grid-instance.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { findCopiedPivotTables } from './copied-pivot-tables.ts'
import { findCopiedSource, findMarkedRange, readCopiedCells } from './copied-source.ts'
import { fromPastedCells, type PasteSource } from './paste-source.ts'
import type { PastedCells } from './pasted-cells.ts'
import { findPastedLines } from './pasted-lines.ts'
import type { PasteKind } from './read-clipboard.ts'

/** Cells that were cut move. Of all others the selected cells get a copy. */
export type PastePlan =
  { readonly moved: CopiedRange } | { readonly source: PasteSource; readonly target: SheetRange }

/** What the clipboard has */
export interface ClipboardCells {
  /** Absent where nobody asked the clipboard: it is the copied range that is pasted. */
  readonly cells?: PastedCells | null | undefined
  readonly mark?: CopyMark | undefined
}

/**
 * Decides what is pasted, and where. Where the clipboard has a copy of cells in this workbook, these are pasted
 * themselves, as they have more than a clipboard carries. Undefined where there is nothing to paste.
 */
export function planPaste(
  grid: GridInstance,
  { cells: given, mark }: ClipboardCells,
  remembered: CopiedRange | null,
  selected: { readonly sheet: Sheet; readonly range: SheetRange },
  kind: PasteKind,
): PastePlan | undefined {
  const copied = remembered ?? findMarkedRange(grid, mark)
  const cells = given ?? (copied && readCopiedCells(grid, copied, kind))
  if (!cells) return undefined
  const origin = copied && grid.getDataBridge()?.getWorkbook().getSheetById(copied.sheetId)
  const lines = origin
    ? findPastedLines({ sheet: origin, range: copied.range }, selected, kind)
    : undefined
  // A mere text may be the same by chance.
  const mayBeCopied = mark !== undefined || cells.readFormat !== undefined
  const original =
    copied && mayBeCopied
      ? findOriginal(grid, copied, cells, { range: lines?.range, target: selected.range, kind })
      : null
  if (original && copied?.isCut && kind === 'all') {
    return { moved: { ...copied, range: lines?.range ?? copied.range } }
  }
  // Of other cells nobody knows whether they were whole rows or columns.
  const pastedLines = original || !given || isMarkOf(mark, copied) ? lines : undefined
  return {
    source: original ?? fromPastedCells(cells, pastedLines?.size),
    target: pastedLines?.target ?? selected.range,
  }
}

/** The copied cells themselves, if the clipboard still has what they hold. */
function findOriginal(
  grid: GridInstance,
  copied: CopiedRange,
  cells: PastedCells,
  {
    range,
    target,
    kind,
  }: {
    readonly range: SheetRange | undefined
    readonly target: SheetRange
    readonly kind: PasteKind
  },
): PasteSource | null {
  // A transposed pivot table can only be pasted as the cells that it shows.
  const pivotTables =
    kind === 'all' ? findCopiedPivotTables(grid, copied, target.getTopLeftCorner()) : undefined
  return findCopiedSource(grid, copied, cells, kind, { range, pivotTables })
}

/** Whether the clipboard says itself that it has the copied range. */
const isMarkOf = (mark: CopyMark | undefined, copied: CopiedRange | null) =>
  mark?.range !== undefined && String(mark.range) === String(copied?.range.toArray())
