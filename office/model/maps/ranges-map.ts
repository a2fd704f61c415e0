import { StepMap, type StepMapJson } from './step-map.ts'

/** A map of changed ranges, each three numbers of one flat list. Subclasses say what they mean. */
export abstract class RangesMap extends StepMap {
  /** The list isn't written to: a map and its inverse share it and differ in the flag. */
  readonly ranges: readonly number[]
  readonly inverted: boolean

  constructor(ranges: readonly number[] = [], inverted = false) {
    super()
    // What JSON holds may end within a range.
    const rest = ranges.length % 3
    this.ranges = rest === 0 ? ranges : ranges.slice(0, -rest)
    this.inverted = inverted
  }

  override isMappable(): boolean {
    return this.ranges.length > 0
  }

  abstract override invert(): RangesMap

  override toJSON(): StepMapJson {
    const { mapId } = this.constructor as typeof StepMap
    return { id: mapId, ranges: this.ranges, inverted: this.inverted }
  }
}
