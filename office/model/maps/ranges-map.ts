import type { MapResult } from './map-result.ts'
import { StepMap, type StepMapJson } from './step-map.ts'

/**
 * A map made of triples of integers in one flat list. It isn't written to: a map and its inverse share
 * it and differ in the flag.
 */
export abstract class RangesMap extends StepMap {
  readonly ranges: readonly number[]
  readonly inverted: boolean

  constructor(ranges: readonly number[] = [], inverted = false) {
    super()
    const rest = ranges.length % 3
    this.ranges = rest === 0 ? ranges : ranges.slice(0, -rest)
    this.inverted = inverted
  }

  static override fromJSON(json: StepMapJson): StepMap {
    // biome-ignore lint/complexity/noThisInStatic: the class that was asked for
    const RangesClass = this as unknown as new (
      ranges: readonly number[],
      inverted: boolean,
    ) => StepMap
    return new RangesClass(readRanges(json.ranges), json.inverted === true)
  }

  /** Maps a position; `isNode` when a node starts there. */
  abstract run(pos: number, bias: number | undefined, isNode: boolean): MapResult
}

export function readRanges(value: unknown): number[] {
  return Array.isArray(value) ? value.map(Number) : []
}
