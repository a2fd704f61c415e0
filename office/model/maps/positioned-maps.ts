import { CustomMapBase } from './custom-map.ts'
import type { MapResult } from './map-result.ts'
import { ReplacePosMap } from './replace-pos-map.ts'
import { calcRangeInfo, invertRange, mapThroughShifts } from './shift-ranges.ts'

/** An index into a list that a node has as an attribute. */
interface IndexItem {
  index: number
  readonly bias?: number
  /** it goes with the entry at the index, not with the place before it */
  readonly sticky?: boolean
  deleted?: boolean
}

/** Maps the indexes into one list of the node at `pos`, in place. */
abstract class PositionedMap extends CustomMapBase {
  readonly pos: number

  constructor(pos: number, inverted?: boolean) {
    super(inverted)
    this.pos = pos
  }

  protected abstract mapIndex(index: number, bias: number | undefined, isEntry: boolean): MapResult

  override _map(value: unknown, pos: number): unknown {
    if (pos !== this.pos) return value
    return mapIndexItems(value, (index, bias, isEntry) => this.mapIndex(index, bias, isEntry))
  }
}

/** One item or a list of them. */
export function mapIndexItems(
  value: unknown,
  mapIndex: (index: number, bias: number | undefined, isEntry: boolean) => MapResult,
): unknown {
  if (!value) return null
  const items: IndexItem[] = Array.isArray(value) ? value : [value]
  for (const item of items) {
    const isEntry = item.sticky === true && !item.deleted
    const result = mapIndex(item.index, item.bias, isEntry)
    item.index = result.pos
    if (result.deleted) item.deleted = true
  }
  return items
}

/** Entries put into a list, [index, 0, 1], or taken out, [index, 1, 0]. */
export class PositionedReplaceMap extends PositionedMap {
  readonly #indexes: ReplacePosMap

  constructor(pos: number, ranges?: readonly number[], inverted?: boolean) {
    super(pos, inverted)
    this.#indexes = new ReplacePosMap(ranges, inverted)
  }

  protected override mapIndex(index: number, bias: number | undefined, isEntry: boolean) {
    return isEntry ? this.#indexes.mapNodeResult(index, bias) : this.#indexes.mapResult(index, bias)
  }

  override invert(): PositionedReplaceMap {
    return new PositionedReplaceMap(this.pos, this.#indexes.ranges, !this.inverted)
  }
}

/** An entry moved within a list, [index, 1, target]. */
export class PositionedShiftMap extends PositionedMap {
  static readonly calcRangeInfo = calcRangeInfo
  static readonly invertRange = invertRange

  readonly ranges: readonly number[]

  constructor(pos: number, ranges: readonly number[] = [], inverted?: boolean) {
    super(pos, inverted)
    this.ranges = ranges
  }

  protected override mapIndex(index: number, bias: number | undefined, isEntry: boolean) {
    const mapped = mapThroughShifts(this.ranges, this.inverted, index, bias, isEntry)
    return { pos: mapped, deleted: false }
  }

  override invert(): PositionedShiftMap {
    return new PositionedShiftMap(this.pos, this.ranges, !this.inverted)
  }
}

/** A list replaced as a whole: whatever pointed into it is gone. */
export class PositionedClearMap extends PositionedMap {
  protected override mapIndex() {
    return { pos: 0, deleted: true }
  }

  override invert(): PositionedClearMap {
    return new PositionedClearMap(this.pos, !this.inverted)
  }
}
