import { mixin } from '../util/mixin.ts'
import type { AnyClass } from '../util/self-property-name.ts'
import { type CustomMap, type CustomMapBody, makeCustomMap } from './custom-map.ts'
import type { MapResult } from './map-result.ts'
import { RangesMap } from './ranges-map.ts'
import { ReplaceRangesMap } from './replace-ranges-map.ts'
import { ShiftRangesMap } from './shift-ranges-map.ts'

/** An index into a list that a node has as an attribute. */
export interface IndexItem {
  index: number
  readonly bias?: number
  /** it goes with the entry at the index, not with the place before it */
  readonly sticky?: boolean
  deleted?: boolean
}

/** Maps the indexes into one list of the node at `pos`. */
interface PositionedMap extends RangesMap, CustomMapBody {
  readonly pos: number
}

type PositionedMapClass = new (
  pos: number,
  ranges: readonly number[],
  inverted: boolean,
) => PositionedMap

function mapItems(map: PositionedMap, value: unknown): IndexItem[] | null {
  if (!value) return null
  const items: IndexItem[] = Array.isArray(value) ? value : [value]
  for (const item of items) {
    const result = map.run(item.index, item.bias, Boolean(item.sticky && !item.deleted))
    item.index = result.pos
    if (result.deleted) item.deleted = true
  }
  return items
}

/** Makes a ranges map with a `pos` a custom map that acts at this position alone. */
export function makePositionedCustomMap(
  type: AnyClass<RangesMap & { readonly pos: number }>,
): void {
  const members: object = type.prototype
  const hasOwnMap = Object.hasOwn(members, 'map')
  mixin(type, 'invert', function (this: PositionedMap) {
    const PositionedClass = this.constructor as PositionedMapClass
    return new PositionedClass(this.pos, this.ranges, !this.inverted)
  })
  mixin(type, '_map', function (this: PositionedMap, value: unknown) {
    return mapItems(this, value)
  })
  makeCustomMap(type)
  if (hasOwnMap) return

  const map: CustomMap['map'] = Reflect.get(members, 'map')
  const mapHere: CustomMap['map'] = function (this: PositionedMap, value, pos, ...where) {
    return pos === this.pos ? map.call(this, value, pos, ...where) : value
  }
  mixin(type, 'map', mapHere, true)
}

/** Entries put into a list, [index, 0, 1], or taken out, [index, 1, 0]. */
export class PositionedReplaceMap extends ReplaceRangesMap implements PositionedMap {
  readonly pos: number
  declare map: CustomMap['map']
  declare _map: CustomMapBody['_map']
  declare invert: () => PositionedReplaceMap

  constructor(pos: number, ranges?: readonly number[], inverted?: boolean) {
    super(ranges, inverted)
    this.pos = pos
  }
}

/** An entry moved within a list, [index, 1, target]. */
export class PositionedShiftMap extends ShiftRangesMap implements PositionedMap {
  readonly pos: number
  declare map: CustomMap['map']
  declare _map: CustomMapBody['_map']
  declare invert: () => PositionedShiftMap

  constructor(pos: number, ranges?: readonly number[], inverted?: boolean) {
    super(ranges, inverted)
    this.pos = pos
  }
}

/** Everything replaced: whatever pointed into it is gone. */
export class ClearRangesMap extends RangesMap {
  constructor(inverted = false) {
    super([], inverted)
  }

  run(): MapResult {
    return { pos: 0, deleted: true }
  }

  invert(): ClearRangesMap {
    return new ClearRangesMap(!this.inverted)
  }
}

/** A list replaced as a whole. */
export class PositionedClearMap extends ClearRangesMap implements PositionedMap {
  readonly pos: number
  declare map: CustomMap['map']
  declare _map: CustomMapBody['_map']

  constructor(pos: number, inverted?: boolean) {
    super(inverted)
    this.pos = pos
  }

  override invert(): PositionedClearMap {
    return new PositionedClearMap(this.pos, !this.inverted)
  }
}

makePositionedCustomMap(PositionedReplaceMap)
makePositionedCustomMap(PositionedShiftMap)
makePositionedCustomMap(PositionedClearMap)
