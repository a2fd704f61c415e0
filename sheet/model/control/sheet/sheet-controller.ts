/*
 * Carries out the changes of one sheet: values, notes, looks, lines, merges, rules and moves. A
 * written value passes the pivot table check, is read as typed input if its source calls for that,
 * gets its styles and room in the grid, and only then is stored and announced through
 * `afterChange`. Larger operations such as clearing or pasting are built from these smaller
 * methods, or hand the controller to helper functions that call back into it. Changes that would
 * damage a pivot table are dropped without an error. Undoing passes in the records of an earlier
 * change, which are put back instead of being worked out again.
 */
import { type Axis, axes, type Coord } from '../../../range/coord.ts'
import { subtractRange } from '../../../range/range-sets.ts'
import type { SheetRange } from '../../../range/sheet-range.ts'
import type { CellValue } from '../../cells/cell-model.ts'
import { readLineIndex, sheetLimits } from '../../cells/sheet-limits.ts'
import type { ChangeRow, ValueChange } from '../../cells/value-change.ts'
import type { CrossOutput } from '../../plugin/cross-changes.ts'
import type {
  CopiedFormat,
  FillData,
  FillDirection,
  MergedFormatChanges,
} from '../../plugin/editing-plugins.ts'
import {
  type AppliedChanges,
  type CrossRestoreData,
  copyRestoreData,
  type NoteRow,
  type RestoreData,
} from '../../plugin/restore-data.ts'
import type { BorderChange } from '../../style/border-patterns.ts'
import { createLines, removeLines } from './alter-lines.ts'
import { FeatureController } from './feature-controller.ts'
import { getMergedCellFormatChanges, modifyByMerged } from './merged-block-format.ts'
import { followMovedCells, getSavedFilters, moveRange } from './move-range.ts'
import { type InputStyles, normalizeInput } from './normalize-input.ts'
import { normalizeRanges } from './normalize-ranges.ts'
import {
  cutsPivotTable,
  getLineOverlapKind,
  listPivotRanges,
  overlapsPivotTable,
} from './pivot-overlaps.ts'
import {
  isUnstyled,
  type RangeFormat,
  replaceCellStyles,
  setRangeFormat,
  toCellRows,
} from './range-format.ts'
import { repairCrossData } from './repair-cross-data.ts'
import { restoreLines } from './restore-lines.ts'

export type CellValueRow = readonly [row: number, col: number, value: unknown]

export type AlterKind = `${'insert' | 'remove'}_${Axis}`

interface Alteration {
  readonly axis: Axis
  readonly isInsertion: boolean
}

/**
 * Keyed by plain strings, so that a kind from outside the type finds nothing and `alterGrid`
 * returns without a change.
 */
const alterations: ReadonlyMap<string, Alteration> = new Map([
  ['insert_row', { axis: 'row', isInsertion: true }],
  ['insert_col', { axis: 'col', isInsertion: true }],
  ['remove_row', { axis: 'row', isInsertion: false }],
  ['remove_col', { axis: 'col', isInsertion: false }],
])

/** Changes a sheet. Each change runs the sheet's hooks, by which the rest of the workbook follows. */
export class SheetController extends FeatureController {
  /** Values in a pivot table stay as they are, unless they come from the table itself. */
  setDataAtCell(changes: readonly CellValueRow[], source?: string): void {
    if (changes.length === 0) return
    // An empty list lets the table's own values through the check below.
    const pivotRanges = source === 'pivotTable' ? [] : listPivotRanges(this.sheet)
    const rows: ChangeRow[] = []
    for (const [row, col, value] of changes) {
      // A cell outside the limits is left out by itself; the others in the same call are still
      // written.
      if (readLineIndex(row, sheetLimits.rows) === -1) continue
      if (readLineIndex(col, sheetLimits.cols) === -1) continue
      if (pivotRanges.some(range => range.includes({ row, col }))) continue
      // The old value must be read now, before anything is written: `normalizeInput` compares it
      // with the new one, and listeners receive it.
      rows.push([row, col, this.sheet.getDataAtCell(row, col), value])
    }
    // Changes `rows` in place, so the write below sees values already read, without the rows that
    // change nothing. The result is undefined for sources that aren't typed.
    const styles = normalizeInput(this.sheet, rows, source)
    if (styles) this.#applyInputStyles(styles, rows, source)
    this._applyChanges(rows, source)
  }

  /** Writes values as they are: `setDataAtCell` has left out those in pivot tables, and has read what was typed. */
  _applyChanges(rows: readonly ChangeRow[], source?: string): void {
    const { sheet } = this
    // After typed input with new styles the room is there already, and this adds nothing.
    this.#makeRoom(rows)
    for (const [row, col, , value] of rows) {
      sheet.setDataAtCell(row, col, (value ?? null) as CellValue)
    }
    // Listeners hear `edit` when no source was given, though such values were not read as typed.
    // The hook also runs with an empty list when no row is left.
    sheet.runHooks('afterChange', rows, source || 'edit')
    sheet.formula?.generateChangeDep(rows as readonly ValueChange[])
  }

  setRangeData(
    range: SheetRange,
    values: readonly (readonly unknown[] | undefined)[],
    source?: string,
  ): void {
    // Every cell of the range gets an entry, so values missing from a matrix that is too small
    // empty their cells.
    this.setDataAtCell(
      toCellRows(range, values, value => value),
      source,
    )
  }

  /** A note without a text is removed. */
  setNote(notes: readonly NoteRow[], source?: string): void {
    const changes: [row: number, col: number, old: string, now: string][] = []
    for (const [row, col, text] of notes) {
      // Null, undefined and an empty text all mean no note, so clearing a cell that has none
      // counts as no change.
      const now = text || ''
      const old = this.sheet.getCellNote(row, col) || ''
      if (now === old) continue
      this.sheet.setCellNote(row, col, now)
      changes.push([row, col, old, now])
    }
    if (changes.length > 0) this.sheet.runHooks('afterNoteChange', changes, source)
  }

  removeRangeNotes(range: SheetRange, source?: string): void {
    const noted: NoteRow[] = []
    range.forAll((row, col) => {
      if (this.sheet.getCellNote(row, col)) noted.push([row, col, null])
    })
    // One call for all cells, so listeners get a single `afterNoteChange`, and none if there were
    // no notes.
    this.setNote(noted, source)
  }

  setRangeFormat(range: SheetRange, format: RangeFormat, source?: string): void {
    // This calls the imported function, not the method itself; `moveRange`, `repairCrossData` and
    // others below do the same.
    setRangeFormat(this, range, format, source)
  }

  /**
   * Empties the cells and gives them the default look. What `clearRangeRelated` removes stays, and so does the quote
   * prefix.
   */
  clearRangeData(range: SheetRange, source?: string): void {
    if (!isUnstyled(this.sheet, range)) {
      // Null with replacement brings back the default, and one list can serve all five parts. The
      // quote prefix isn't among them, which is why it stays.
      const cells = toCellRows(range, undefined, () => null)
      const format = {
        font: cells,
        fill: cells,
        alignment: cells,
        border: cells,
        numberFormat: cells,
      }
      replaceCellStyles(this, format, source)
    }
    // Writing nothing where there is no cell would only make one.
    const filled: CellValueRow[] = []
    range.forAll((row, col) => {
      if (this.sheet.getCellModel(row, col)) filled.push([row, col, null])
    })
    this.setDataAtCell(filled, source)
  }

  /** Removes notes, rules, links and comments of the cells and, unless `clearMerge` is false, merges. */
  clearRangeRelated(range: SheetRange, clearMerge?: boolean, source?: string): void {
    const { sheet } = this
    this.removeRangeNotes(range, source)
    this.removeAllValidation(range)
    this.removeRangeCf(range)
    this.removeRangeInternalLink(range)
    const { commentController } = sheet.getWorkbook().getController()
    commentController.clearRangeComment(sheet.sheetId, range)
    if (clearMerge !== false) this._unmergeOverlaps(range, source)
  }

  setWorksheetRtl(isRtl: boolean): void {
    if (this.sheet.isRtl() === isRtl) return
    this.sheet.setWorksheetRtl(isRtl)
    this.sheet.runHooks('afterSetWorksheetRtl', isRtl)
  }

  /** Inserts or removes rows or columns, unless that would cut a pivot table. */
  alterGrid(
    kind: AlterKind,
    index: number,
    amount?: number | null,
    reference?: number,
    restored?: RestoreData | null,
  ): void {
    const alteration = alterations.get(kind)
    // A missing amount, null or 0 is checked as one line, but is passed on below as it came.
    if (!alteration || this.#wouldCutPivotTable(alteration, index, amount || 1)) return
    const { axis, isInsertion } = alteration
    if (!isInsertion) {
      removeLines(this.sheet, axis, index, amount)
      return
    }
    // The command may run again, so its record stays as it is.
    const data = restored ? copyRestoreData(restored) : null
    // The count is what was really inserted. If it is 0, nothing may be restored, as the data
    // would land in lines that hold other cells.
    const count = createLines(this.sheet, axis, { index, amount, reference, restored: data })
    if (count > 0 && data) restoreLines(this, axis, { index, count }, data)
  }

  ensureRowColExisted(cell: Readonly<Coord>): void {
    for (const axis of axes) {
      const count = this.sheet.countLines(axis)
      // For row 11 in a sheet of ten rows, 11 + 1 - 10 = 2 rows are inserted at index 10, modelled
      // on row 9.
      const missing = cell[axis] + 1 - count
      if (missing > 0) this.alterGrid(`insert_${axis}`, count, missing, count - 1)
    }
  }

  mergeCells(range: SheetRange, source?: string): void {
    if (overlapsPivotTable(this.sheet, range)) return
    this.sheet.getMergePlugin()?.mergeRange(range.clone().normalize(), source)
  }

  unmergeCells(range: SheetRange, source?: string): void {
    this.sheet.getMergePlugin()?.unmergeRange(range.clone().normalize(), source)
  }

  _unmergeOverlaps(range: SheetRange, source?: string): void {
    const merges = this.sheet.getMergePlugin()
    // Loops over a copy, so that taking merges out can't disturb the loop. A merge that the range
    // only touches is undone as a whole.
    for (const merged of [...(merges?.getOverlap(range) ?? [])]) {
      merges!.unmergeRange(merged, source)
    }
  }

  removeAllValidation(range: SheetRange): void {
    const rules = this.sheet.getValidationPlugin()?.validationMap ?? []
    for (const [validId, { ranges }] of rules) {
      for (const covered of [...ranges]) {
        // A rule loses just the part inside the range and keeps applying to its other cells.
        const overlap = covered.getOverlap(range)
        if (overlap) this.removeValidation(validId, overlap)
      }
    }
  }

  removeRangeCf(range: SheetRange): void {
    const rules = this.sheet.getCfPlugin()?.cfs ?? []
    // The rules are picked before the first one changes, since removing one may alter the plugin's
    // own list.
    const covering = rules.filter(({ ranges }) => ranges.some(one => one.overlaps(range)))
    for (const { id, ranges } of covering) {
      // Taking B2 from A1:C3 leaves A1:C1, A2, C2 and A3:C3. A rule with nothing left is removed
      // rather than kept without ranges.
      const { newRanges } = subtractRange(ranges, range.clone().normalize())
      if (newRanges.length === 0) this.removeCf(id)
      else this.updateCfRanges(id, normalizeRanges(newRanges))
    }
  }

  removeRangeInternalLink(range: SheetRange): void {
    range.forAll((row, col) => {
      const link = this.sheet.getCellProperty(row, col, 'link')
      if (link) this.removeInternalLink(link.getId())
    })
  }

  /**
   * Moves cells with all that hangs on them. References to them follow, or with `applied` become what they
   * were before a move that is undone.
   */
  moveRange(
    source: SheetRange,
    target: SheetRange,
    clearMerge = true,
    applied?: AppliedChanges | null,
  ): void {
    moveRange(this, source, target, clearMerge, applied)
  }

  /** Has references follow cells that were moved, or with `applied` undoes that. */
  moveFormulaRange(
    source: SheetRange,
    targetSheetId: string,
    target: SheetRange,
    keepMovingPart: boolean,
    applied?: AppliedChanges | null,
  ): void {
    // The hook gets the very arguments the move had, so a listener can follow it in the same way.
    const move = [source, targetSheetId, target, keepMovingPart] as const
    const outcome = followMovedCells(this.sheet, ...move, applied)
    this.sheet.runHooks('afterMoveFormulaRange', ...move, applied, outcome)
  }

  removeFormulaRange(source: SheetRange, applied?: AppliedChanges | null): void {
    const { sheet } = this
    // Gathers what the removal changes elsewhere. When `applied` is given, the old state is put
    // back instead and the hook gets undefined here.
    const collected: CrossOutput = {}
    if (applied) this.repairCrossData(applied)
    else sheet.formula?.removeFormulaRange(source, collected)
    sheet.getFilterPlugin()?.notifyRemoveRange(source, getSavedFilters(applied), collected)
    sheet.runHooks('afterRemoveFormulaRange', source, applied, applied ? undefined : collected)
  }

  repairCrossData(data: CrossRestoreData): void {
    repairCrossData(this.sheet.getWorkbook(), data)
  }

  pasteAutofillData(range: SheetRange, data: FillData, expandFilter = true, source?: string): void {
    // Must come before the fill, which writes up to this corner. The filter range grows only if
    // the data has values, not for looks alone.
    this.ensureRowColExisted(range.to)
    if (expandFilter && data.data) this.expandFilterRange(range)
    this.populateAutofillData(range, data, undefined, source)
  }

  /** What becomes of merged cells when the data is pasted into the range or, given a direction, filled in. */
  getMergedCellFormatChanges(
    range: SheetRange,
    data: FillData,
    fillDirection?: FillDirection,
  ): MergedFormatChanges {
    return getMergedCellFormatChanges(this.sheet, range, data, fillDirection)
  }

  modifyByMerged(range: SheetRange, format: CopiedFormat): BorderChange[] | undefined {
    return modifyByMerged(this.sheet, range, format)
  }

  #applyInputStyles(
    { formats, quotePrefixes, fonts }: InputStyles,
    rows: readonly ChangeRow[],
    source: string | undefined,
  ): void {
    // Rows that came later would push the styled cells away from their values.
    this.#makeRoom([...rows, ...formats, ...quotePrefixes, ...fonts])
    const replace = true
    // Values from this source follow the format that was chosen for them.
    if (source !== 'format') this.setFormat(formats, replace, source)
    // Prefixes and fonts are set for the source `format` too; only the number format is left alone
    // there.
    this.setQuotePrefix(quotePrefixes, replace, source)
    this.setFont(fonts, replace, source)
  }

  /** Lets the sheet grow to hold the cells. */
  #makeRoom(cells: readonly (readonly [row: number, col: number, ...unknown[]])[]): void {
    // Starting from zero, an empty list asks for no more than one row and one column.
    const last = { row: 0, col: 0 }
    for (const [row, col] of cells) {
      if (row > last.row) last.row = row
      if (col > last.col) last.col = col
    }
    for (const axis of axes) {
      const count = this.sheet.countLines(axis)
      if (last[axis] < count) continue
      // With ten rows and a cell in row 11, two rows are added at index 10. Unlike
      // `ensureRowColExisted`, this goes past `alterGrid` and marks the lines as implicit, so
      // listeners can tell growth from a wanted insertion.
      const lines = { index: count, amount: last[axis] + 1 - count, reference: count - 1 }
      createLines(this.sheet, axis, { ...lines, isImplicit: true })
    }
  }

  #wouldCutPivotTable({ axis, isInsertion }: Alteration, index: number, amount: number): boolean {
    // Before the first line nothing can be split, and there would be no lines in front to test.
    if (isInsertion && index <= 0) return false
    // An insertion is tested by the lines in front of it. For a table in rows 2 to 4, inserting at
    // 3 tests rows 0 to 2, which hold only part of it, so it is refused; at 5, rows 0 to 4 hold
    // all of it. A removal is tested by the lines it takes.
    const [first, last] = isInsertion ? [0, index - 1] : [index, index + amount - 1]
    const lines = this.sheet.getLineRange(axis, first, last)
    // This kind of overlap also counts the empty lines between page fields and body, which a plain
    // comparison of cells would miss.
    return cutsPivotTable(this.sheet, [lines], getLineOverlapKind)
  }
}
