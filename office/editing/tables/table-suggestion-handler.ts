import type { SuggestionComment } from '#office/model/comments/suggestion-comment.ts'
import type { StepMap } from '#office/model/maps/step-map.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import {
  deletedRangesOf,
  iterateRanges,
  type TrackingRanges,
} from '#office/model/tracking/tracking-ranges.ts'
import type { Step } from '../steps/step.ts'
import { registerRevisionHandler } from '../suggestions/revision-handlers.ts'
import { SuggestionHandler } from '../suggestions/suggestion-handler.ts'
import type { StepOptions } from '../transforms/step-options.ts'
import {
  type CellEntry,
  type CellReplacement,
  DeleteTableCellsStep,
  InsertTableCellsStep,
  ReplaceTableCellsStep,
} from './cell-steps.ts'
import { InsertTableColStep, RemoveTableColStep } from './column-steps.ts'
import { InsertTableRowStep, RemoveTableRowStep } from './row-steps.ts'
import { tableAt } from './table-step.ts'

/** Whole cells of one table. */
export interface TableCellsDeletion {
  /** of the table */
  readonly pos: number
  readonly cells: readonly CellEntry[]
}

/** Suggests changes of tables: what is to go stays in the table, marked. */
export class TableSuggestionHandler extends SuggestionHandler {
  override deleteSelfInsertion(map: StepMap, step: Step, options?: StepOptions): boolean {
    const isRemoval =
      step instanceof RemoveTableRowStep ||
      step instanceof RemoveTableColStep ||
      step instanceof DeleteTableCellsStep
    if (!isRemoval) return super.deleteSelfInsertion(map, step, options)
    const deleted = deletedRangesOf(map)
    const isOwn = [...iterateRanges(deleted)].every(({ from, to }) => this.#isInserted(from, to))
    return deleted.length > 0 && isOwn && this.#deleteCells(deleted, options)
  }

  /** By the user, as a suggestion. */
  #isInserted(from: number, to: number): boolean {
    const fitting = this.commentStore.getCommentsFitting(from, to)
    return fitting.some(comment => comment.isSelfInsertion(this.uid))
  }

  /** False when the ranges are no cells of one table. */
  #deleteCells(ranges: TrackingRanges, options?: StepOptions): boolean {
    const deletion = this.collectTableCellsDeletionInfo(ranges)
    if (!deletion) return false
    const { pos, cells } = deletion
    const columns = findWholeColumns(this.doc.resolve(pos), cells)
    this.tr.withoutRevising(tr =>
      columns
        ? tr.step(new RemoveTableColStep(pos, columns.index, 1, columns.count), options)
        : tr.deleteTableCells(pos, cells, options),
    )
    return true
  }

  collectTableCellsDeletionInfo(ranges: TrackingRanges): TableCellsDeletion | null {
    const cells: CellEntry[] = []
    let tablePos: number | undefined
    for (const { from, to } of iterateRanges(ranges)) {
      const $from = this.doc.resolve(from)
      const $to = this.doc.resolve(to)
      const isInRow = $from.self?.is('TableCell') && $to.atNodeBoundary && $from.sameParent($to)
      if (!isInRow) return null
      const pos = $from.before($from.depth - 1)
      tablePos ??= pos
      if (pos !== tablePos) return null
      for (const { offset } of $from.parent.iterateChildren($from.index(), $to.index())) {
        cells.push({ pos: $from.start() + offset })
      }
    }
    return tablePos === undefined || cells.length === 0 ? null : { pos: tablePos, cells }
  }

  override convertInsertionStep(step: Step): Step | null {
    if (step instanceof InsertTableRowStep || step instanceof InsertTableColStep) return step
    return this.convertInsertionTableCellsStep(step)
  }

  /** New content goes before the old, which stays, save what the user has only suggested. */
  convertInsertionTableCellsStep(step: Step): Step | null {
    if (step instanceof InsertTableCellsStep) return step
    if (!(step instanceof ReplaceTableCellsStep)) return null
    const cells = step.cells.flatMap((entry): CellReplacement[] => {
      const { self } = this.doc.resolve(entry.pos)
      if (!self) return []
      const start = entry.pos + 1
      const [from, to] = entry.range ?? [start, start + self.getContentSize()]
      return [{ ...entry, range: [from, this.#isInserted(from, to) ? to : from] }]
    })
    return cells.length > 0 ? new ReplaceTableCellsStep(step.pos, cells) : null
  }

  override deleteSuggestionContent(comment: SuggestionComment, options?: StepOptions): void {
    if (this.#deleteCells(comment.ranges, options)) return
    super.deleteSuggestionContent(comment, options)
  }
}

/** The columns that the cells make up, whose widths are to go as well. */
function findWholeColumns(
  $table: ResolvedPos,
  cells: readonly CellEntry[],
): { readonly index: number; readonly count: number } | undefined {
  const table = tableAt($table)
  const positions = new Set(cells.map(({ pos }) => pos))
  const count = positions.size / table.childCount
  let index: number | undefined
  for (const { node: row, offset } of table.iterateChildren()) {
    const start = $table.pos + offset + 2
    const isRemoved = row
      .getContent()
      .map((_, column) => positions.has(start + row.offsetAt(column)))
    const first = isRemoved.indexOf(true)
    index ??= first
    const isSame = first === index && isRemoved.lastIndexOf(true) === first + count - 1
    if (first === -1 || !isSame) return undefined
  }
  return index === undefined ? undefined : { index, count }
}

registerRevisionHandler(
  TableSuggestionHandler,
  'insertTableCells',
  'deleteTableCells',
  'replaceTableCells',
  'insertTableRow',
  'removeTableRow',
  'insertTableCol',
  'removeTableCol',
)
