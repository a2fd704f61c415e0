/*
 * Turns line numbers into whole-line ranges and picks runs out of spans, as the edits of rows and
 * columns need them. Both ends of a span belong to it.
 */
import type { Axis } from '../../range/coord.ts'
import { RangeType } from '../../range/range-place.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { Span } from '../../range/span.ts'
import { RunBuilder } from '../../shared/line-runs.ts'
import type { EditableSheet } from './edit-context.ts'

export const countOf = (sheet: EditableSheet, axis: Axis) =>
  axis === 'row' ? sheet.rowCount : sheet.colCount

/** Whole rows or columns */
export function toLineRange(sheet: EditableSheet, axis: Axis, { from, to }: Span): SheetRange {
  // Ends are inclusive, hence the count less one. The type marks the range as whole lines.
  return axis === 'row'
    ? new SheetRange(from, 0, to, sheet.colCount - 1, RangeType.row)
    : new SheetRange(0, from, sheet.rowCount - 1, to, RangeType.col)
}

/** Runs of neighbouring lines that pass the test. The spans come in ascending order. */
export function toRuns(
  spans: readonly Span[],
  isMeant: (index: number) => boolean,
): readonly Span[] {
  const runs = new RunBuilder()
  for (const { from, to } of spans) {
    for (let index = from; index <= to; index++) if (isMeant(index)) runs.push(index)
  }
  return runs.getResult()
}
