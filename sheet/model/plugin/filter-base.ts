/*
 * Keeps the range and the column conditions of one filter in step while lines come, go or change
 * places. Conditions are stored by their offset from the first column, so a change of columns
 * edits the list first and then emits an event with the same offset. `setRange` breaks a new range
 * down into such insertions and removals and replaces the range itself last. Subclasses can take
 * the same steps through the protected methods, which leave `range` as it is.
 */
import mitt from 'mitt'
import { swapLines } from '../cells/sparse-lines.ts'
import type { Axis } from '../range/coord.ts'
import { RangeAddress } from '../range/range-address.ts'
import type { SheetRange } from '../range/sheet-range.ts'
import type {
  FilterCondition,
  FilterConditions,
  FilterEvents,
  FilterJson,
} from './filter-records.ts'

/** A filter as the grid shows it: which columns have a condition. */
export interface FilterView {
  range?: string
  conditions?: boolean[]
}

/**
 * The range of a filter, its first row being the header, and a condition for each column. Tells its plugin
 * of each change, so that this can keep what it knows of single rows in step. Which rows are hidden is the
 * plugin's concern.
 */
export class FilterBase {
  readonly events = mitt<FilterEvents>()
  readonly id: string
  range: SheetRange | null
  conditions: FilterConditions
  enabled: boolean
  name: string
  /** Of a view that one person alone has. */
  readonly isPrivate: boolean | undefined

  constructor(
    id: string,
    range: SheetRange | null = null,
    conditions: FilterConditions = [],
    enabled = false,
    name = '',
    isPrivate?: boolean,
  ) {
    this.id = id
    // A copy, so that later changes to the caller's object do not get past `setRange` and its
    // events.
    this.range = range?.clone().normalize() ?? null
    this.conditions = [...conditions]
    this.enabled = enabled
    this.name = name
    this.isPrivate = isPrivate
  }

  toJSON(): FilterJson {
    const { id, range, enabled, conditions, name, isPrivate } = this
    // `Array.from` also visits the holes that `storeCondition` leaves when it writes past the end:
    // a condition at offset 2 of an empty list is saved as [null, null, condition].
    return {
      id,
      range: range?.toArray() ?? null,
      enabled,
      filters: Array.from(conditions, condition => condition ?? null),
      name,
      ...(isPrivate !== undefined && { isPrivate }),
    }
  }

  getDataView(): FilterView {
    if (!this.isFilterEnabled()) return {}
    return {
      range: RangeAddress.toLabel(this.requireRange()),
      conditions: this.conditions.map(Boolean),
    }
  }

  getId(): string {
    return this.id
  }

  getName(): string {
    return this.name
  }

  setName(name: string): void {
    this.name = name
  }

  setEnabled(isEnabled: boolean): void {
    this.enabled = isEnabled
  }

  isFilterEnabled(): boolean {
    return this.enabled && this.range !== null
  }

  isFilterPrivate(): boolean {
    return Boolean(this.isPrivate)
  }

  hasRange(): boolean {
    return this.range !== null
  }

  /**
   * The filter's own object: changing it in place would emit no event and leave the conditions at
   * their old offsets.
   */
  getRange(): SheetRange | null {
    return this.range
  }

  cloneRange(): SheetRange | null {
    return this.range?.clone() ?? null
  }

  getCondition(col: number): FilterCondition | null | undefined {
    // In a filter that begins at column 2, column 5 reads offset 3. A column beyond the list, or
    // left of the filter, gives undefined.
    return this.isFilterEnabled() ? this.conditions[col - this.requireRange().from.col] : null
  }

  getAllConditions(): FilterConditions {
    return this.isFilterEnabled() ? [...this.conditions] : []
  }

  hasCondition(col: number): boolean {
    return Boolean(this.getCondition(col))
  }

  /** False for a column outside the filter. */
  setCondition(col: number, condition: FilterCondition | null, isSilent = false): boolean {
    // Also false while the filter is disabled. That check comes first because `storeCondition`
    // throws without a range.
    return this.isFilterEnabled() && this.storeCondition(col, condition, isSilent)
  }

  isFirstRow(row: number, col: number): boolean {
    if (!this.isFilterEnabled()) return false
    const { from, to } = this.requireRange()
    return row === from.row && from.col <= col && col <= to.col
  }

  /** Announces what comes and goes at each edge, so that what stays keeps its rows and conditions. */
  setRange(range: SheetRange | null): void {
    const old = this.range
    const next = range?.clone().normalize() ?? null
    if (old === next || (old && next && old.isEqual(next))) return
    if (!old) {
      this.insertLines('row', 0, next!.getHeight())
      this.insertLines('col', 0, next!.getWidth())
    } else if (!next) {
      this.removeLines('col', 0, old.getWidth())
      this.removeLines('row', 0, old.getHeight())
    } else {
      this.#adjust('row', old, next)
      this.#adjust('col', old, next)
    }
    // Listeners to the line events above still find the old range here; those of `rangeChange`
    // find the new one.
    this.range = next
    this.events.emit('rangeChange')
  }

  /** What one edge after the other brings or takes, as if each moved alone. */
  #adjust(axis: Axis, old: SheetRange, next: SheetRange): void {
    // Positive where an edge moves outwards. From columns 2–5 to 1–7 these are 1 and 2: one line
    // comes at offset 0, then two at offset 5, behind the new first line and the four old ones.
    const atStart = old.from[axis] - next.from[axis]
    const atEnd = next.to[axis] - old.to[axis]
    this.insertLines(axis, 0, atStart)
    this.insertLines(axis, old.getSize(axis) + Math.max(atStart, 0), atEnd)
    // Removals follow the insertions, so that ranges without overlap work too: from columns 2–3 to
    // 8–9, six columns are added at offset 2, then the first six of the eight go.
    this.removeLines(axis, 0, -atStart)
    this.removeLines(axis, next.getSize(axis), -atEnd)
  }

  protected insertLines(axis: Axis, offset: number, count: number): void {
    // `#adjust` relies on this: it passes a negative count for an edge that moves the other way.
    if (count <= 0) return
    // A list that ends at or before the offset has nothing to shift, and a missing entry already
    // means no condition.
    if (axis === 'col' && offset < this.conditions.length) {
      this.conditions.splice(offset, 0, ...Array<null>(count).fill(null))
    }
    this.events.emit(axis === 'row' ? 'insertRowRange' : 'insertColRange', { offset, count })
  }

  protected removeLines(axis: Axis, offset: number, count: number): void {
    if (count <= 0) return
    if (axis === 'col') this.conditions.splice(offset, count)
    this.events.emit(axis === 'row' ? 'removeRowRange' : 'removeColRange', { offset, count })
  }

  protected swapLines(axis: Axis, offset: number, count1: number, count2: number): void {
    // Calls the imported function, not this method.
    if (axis === 'col') swapLines(this.conditions, offset, count1, count2)
    this.events.emit(axis === 'row' ? 'moveRowRange' : 'moveColRange', { offset, count1, count2 })
  }

  protected listConditions(offset: number, count: number): FilterConditions {
    // The result has `count` entries even where the list is shorter: offset 0 and count 3 of [a]
    // give [a, null, null].
    return Array.from({ length: count }, (_, at) => this.conditions[offset + at] ?? null)
  }

  /** Columns outside the filter are passed over. */
  protected storeConditions(col: number, conditions: FilterConditions = []): void {
    conditions.forEach((condition, at) => {
      this.storeCondition(col + at, condition ?? null, false)
    })
  }

  protected storeCondition(
    col: number,
    condition: FilterCondition | null,
    isSilent: boolean,
  ): boolean {
    const { from, to } = this.requireRange()
    if (col < from.col || to.col < col) return false
    const offset = col - from.col
    this.conditions[offset] = condition
    if (!isSilent) this.events.emit('setCondition', { offset })
    return true
  }

  protected requireRange(): SheetRange {
    if (!this.range) throw new Error('Range is null')
    return this.range
  }
}
