import type { MapResult } from './map-result.ts'
import { RangesMap } from './ranges-map.ts'

/** A list replaced as a whole: whatever pointed into it is gone. */
export class ClearRangesMap extends RangesMap {
  override mapResult(): MapResult {
    return { pos: 0, deleted: true }
  }

  override mapNodeResult(): MapResult {
    return this.mapResult()
  }

  override invert(): ClearRangesMap {
    return new ClearRangesMap(this.ranges, !this.inverted)
  }
}
