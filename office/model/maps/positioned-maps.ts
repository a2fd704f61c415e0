import { ClearRangesMap } from './clear-ranges-map.ts'
import { CustomMapBase } from './custom-map.ts'
import type { MapResult } from './map-result.ts'
import type { RangesMap } from './ranges-map.ts'
import { ReplacePosMap } from './replace-pos-map.ts'
import { ShiftRangesMap } from './shift-ranges-map.ts'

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
  readonly indexes: RangesMap

  constructor(pos: number, indexes: RangesMap) {
    super(indexes.inverted)
    this.pos = pos
    this.indexes = indexes
  }

  get ranges(): readonly number[] {
    return this.indexes.ranges
  }

  override _map(value: unknown, pos: number): unknown {
    if (pos !== this.pos) return value
    const { indexes } = this
    return mapIndexItems(value, (index, bias, isEntry) =>
      isEntry ? indexes.mapNodeResult(index, bias) : indexes.mapResult(index, bias),
    )
  }
}

/** Writes the new indexes into the items. Takes one item or a list, and gives a list, or null for none. */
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
  constructor(pos: number, ranges?: readonly number[], inverted?: boolean) {
    super(pos, new ReplacePosMap(ranges, inverted))
  }

  override invert(): PositionedReplaceMap {
    return new PositionedReplaceMap(this.pos, this.ranges, !this.inverted)
  }
}

/** An entry moved within a list, [index, 1, target]. */
export class PositionedShiftMap extends PositionedMap {
  constructor(pos: number, ranges?: readonly number[], inverted?: boolean) {
    super(pos, new ShiftRangesMap(ranges, inverted))
  }

  override invert(): PositionedShiftMap {
    return new PositionedShiftMap(this.pos, this.ranges, !this.inverted)
  }
}

/** A list replaced as a whole: all indexes into it count as deleted. */
export class PositionedClearMap extends PositionedMap {
  constructor(pos: number, inverted?: boolean) {
    super(pos, new ClearRangesMap([], inverted))
  }

  override invert(): PositionedClearMap {
    return new PositionedClearMap(this.pos, !this.inverted)
  }
}
