import type { MixinBase } from '../nodes/mixin-base.ts'
import { MappableMixin } from './mappable.ts'
import type { PosMap } from './step-map.ts'

/** Makes a class mappable that holds the maps of several steps in a row. */
export function MapSequenceMixin<B extends MixinBase>(Base: B) {
  abstract class MapSequenceClass extends MappableMixin(Base) {
    getPosMaps(): readonly PosMap[] {
      return []
    }

    override intersect(from: number, to: number): boolean {
      let [start, end] = [from, to]
      for (const map of this.getPosMaps()) {
        if (map.intersect(start, end)) return true
        start = map.map(start, -1)
        end = map.map(end, 1)
      }
      return false
    }
  }
  return MapSequenceClass
}
