import mitt from 'mitt'
import { insertLines, removeLines, swapLines } from '../../model/cells/sparse-lines.ts'
import type {
  FilterCondition,
  FilterConditions,
  FilterEvents,
} from '../../model/plugin/filter-records.ts'
import type { Axis } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'

/**
 * The range of a filter, its first row being the header, and a condition for each column. Tells which lines
 * come, go and change places, so that whoever knows something of single rows can keep it in step.
 */
export class FilterArea {
  readonly events = mitt<FilterEvents>()
  readonly id: string
  range: SheetRange | null
  conditions: FilterConditions

  constructor(id: string, range: SheetRange | null, conditions: FilterConditions) {
    this.id = id
    this.range = range?.clone().normalize() ?? null
    this.conditions = [...conditions]
  }

  requireRange(): SheetRange {
    if (!this.range) throw new Error('Range is null')
    return this.range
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
    this.range = next
    this.events.emit('rangeChange')
  }

  /** First come the lines that the range gains at its start and at its end, then those go that it loses there. */
  #adjust(axis: Axis, old: SheetRange, next: SheetRange): void {
    const atStart = old.from[axis] - next.from[axis]
    const atEnd = next.to[axis] - old.to[axis]
    this.insertLines(axis, 0, atStart)
    this.insertLines(axis, old.getSize(axis) + Math.max(atStart, 0), atEnd)
    this.removeLines(axis, 0, -atStart)
    this.removeLines(axis, next.getSize(axis), -atEnd)
  }

  // These three keep the conditions in step with the columns, and tell of the change. Their callers set `range`.

  insertLines(axis: Axis, offset: number, count: number): void {
    if (count <= 0) return
    if (axis === 'col') insertLines(this.conditions, offset, count)
    this.events.emit(axis === 'row' ? 'insertRowRange' : 'insertColRange', { offset, count })
  }

  removeLines(axis: Axis, offset: number, count: number): void {
    if (count <= 0) return
    if (axis === 'col') removeLines(this.conditions, offset, count)
    this.events.emit(axis === 'row' ? 'removeRowRange' : 'removeColRange', { offset, count })
  }

  swapLines(axis: Axis, offset: number, count1: number, count2: number): void {
    if (axis === 'col') swapLines(this.conditions, offset, count1, count2)
    this.events.emit(axis === 'row' ? 'moveRowRange' : 'moveColRange', { offset, count1, count2 })
  }

  /** `offset` counts from the filter's first column, here and in `storeConditions`. */
  listConditions(offset: number, count: number): FilterConditions {
    return Array.from({ length: count }, (_, at) => this.conditions[offset + at] ?? null)
  }

  /** Columns outside the filter are passed over. */
  storeConditions(offset: number, conditions: FilterConditions = []): void {
    const first = (this.range?.from.col ?? 0) + offset
    conditions.forEach((condition, at) => {
      this.storeCondition(first + at, condition ?? null, false)
    })
  }

  includesColumn(col: number): boolean {
    const { range } = this
    return range !== null && range.from.col <= col && col <= range.to.col
  }

  /** `col` is a column of the sheet. False for one outside the filter. */
  storeCondition(col: number, condition: FilterCondition | null, isSilent: boolean): boolean {
    if (!this.includesColumn(col)) return false
    const offset = col - this.requireRange().from.col
    this.conditions[offset] = condition
    if (!isSilent) this.events.emit('setCondition', { offset })
    return true
  }
}
