import { mixin } from '../mixins/mixin.ts'
import type { AnyClass } from '../mixins/self-property-name.ts'
import { mustOverride } from '../values/functions.ts'
import { type CustomMap, CustomMapBase } from './custom-map.ts'
import type { MapResult } from './map-result.ts'
import { mapIndexItems } from './positioned-maps.ts'

// For classes that have another base already. The others derive from `CustomMapBase`.

interface Invertible {
  readonly inverted: boolean
}

/** Maps indexes into a list of the node at `pos`. */
interface PositionedRanges extends Invertible {
  readonly pos: number
  readonly ranges: readonly number[]
  mapResult(index: number, bias?: number): MapResult
  mapNodeResult(index: number, bias?: number): MapResult
}

/** Has instances of the class carry values across steps. Members that it or its bases have stay. */
export function makeCustomMap<C extends AnyClass<Invertible>>(type: C): C {
  addMissing(type, 'map', CustomMapBase.prototype.map)
  addMissing(type, '_map', mustOverride)
  addMissing(type, 'invert', mustOverride)
  return Object.defineProperty(type, 'mapType', { value: 'custom', configurable: true })
}

function addMissing(type: AnyClass, name: string, value: unknown): void {
  mixin(type, name, value, false)
}

/** Like `makeCustomMap`, for maps of positions, which then map the indexes of one list. Own members stay. */
export function makePositionedCustomMap<C extends AnyClass<PositionedRanges>>(type: C): C {
  mixin(type, 'invert', function (this: PositionedRanges): unknown {
    return Reflect.construct(this.constructor, [this.pos, this.ranges, !this.inverted])
  })
  mixin(type, '_map', function (this: PositionedRanges, value: unknown): unknown {
    return mapIndexItems(value, (index, bias, isEntry) =>
      isEntry ? this.mapNodeResult(index, bias) : this.mapResult(index, bias),
    )
  })
  const map: CustomMap['map'] = function (this: PositionedRanges, value, pos, ...rest) {
    const isHere = pos === this.pos
    return isHere ? Reflect.apply(CustomMapBase.prototype.map, this, [value, pos, ...rest]) : value
  }
  mixin(type, 'map', map)
  return makeCustomMap(type)
}
