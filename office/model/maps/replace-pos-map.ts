import { signOf } from '../values/numbers.ts'
import {
  compareToBoundary,
  type MapResult,
  recoveryIndex,
  recoveryKey,
  recoveryOffset,
} from './map-result.ts'
import { RangesMap } from './ranges-map.ts'
import { readRanges, StepMap, type StepMapJson } from './step-map.ts'

type ReplacedRangeVisitor = (
  oldStart: number,
  oldSize: number,
  newStart: number,
  newSize: number,
  /** how far the ranges before have moved what follows them */
  diff: number,
) => unknown

/**
 * The positions of a document in which ranges were replaced. The ranges are (start, old size, new
 * size), sorted by start and apart from each other. Starts count in the document before the map,
 * inverted or not.
 */
export class ReplacePosMap extends RangesMap {
  static override readonly mapId = 'replacePos'
  static readonly empty = new ReplacePosMap()

  /** Steps that change no position share one map. */
  static create(ranges: readonly number[], inverted = false): ReplacePosMap {
    return ranges.length === 0 ? ReplacePosMap.empty : new ReplacePosMap(ranges, inverted)
  }

  static fromJSON(json: StepMapJson): ReplacePosMap {
    return new ReplacePosMap(readRanges(json.ranges), json.inverted === true)
  }

  /**
   * Adds a range to the triples of a map that is being built, joined to the last if it follows it.
   */
  static appendRange(ranges: number[], start: number, oldSize: number, newSize: number): void {
    const last = ranges.length - 3
    if (last < 0 || ranges[last]! + ranges[last + 1]! !== start) {
      ranges.push(start, oldSize, newSize)
      return
    }
    ranges[last + 1]! += oldSize
    ranges[last + 2]! += newSize
  }

  override mapResult(pos: number, bias?: number): MapResult {
    return this.#run(pos, bias, false)
  }

  override mapNodeResult(pos: number, bias?: number): MapResult {
    return this.#run(pos, bias, true)
  }

  #run(pos: number, bias: number | undefined, isNode: boolean): MapResult {
    const { ranges, inverted } = this
    const side = signOf(bias)
    let diff = 0
    for (let i = 0; i < ranges.length; i += 3) {
      const start = ranges[i]! - (inverted ? diff : 0)
      const toStart = compareToBoundary(pos, start, side, isNode)
      if (toStart < 0) break

      const oldSize = ranges[inverted ? i + 2 : i + 1]!
      const newSize = ranges[inverted ? i + 1 : i + 2]!
      const end = start + oldSize
      const toEnd = compareToBoundary(pos, end, side, isNode)
      if (toEnd <= 0) {
        return {
          pos: start + diff + (staysBefore(pos - start, oldSize, side) ? 0 : newSize),
          deleted: toStart > 0 && toEnd < 0,
          recover: recoveryKey(i / 3, pos - start),
        }
      }
      diff += newSize - oldSize
    }
    return { pos: pos + diff, deleted: false }
  }

  override invert(): ReplacePosMap {
    return new ReplacePosMap(this.ranges, !this.inverted)
  }

  /** Calls back for each range until the callback gives something truthy. */
  forEach(callback: ReplacedRangeVisitor, receiver?: unknown): void {
    this.#some((...range) => callback.apply(receiver, range))
  }

  /** Whether the callback gave something truthy for a range; those after it aren't visited. */
  #some(callback: ReplacedRangeVisitor): boolean {
    const { ranges, inverted } = this
    let diff = 0
    for (let i = 0; i < ranges.length; i += 3) {
      const start = ranges[i]!
      const oldSize = ranges[inverted ? i + 2 : i + 1]!
      const newSize = ranges[inverted ? i + 1 : i + 2]!
      const oldStart = inverted ? start - diff : start
      const newStart = inverted ? start : start + diff
      if (callback(oldStart, oldSize, newStart, newSize, diff)) return true
      diff += newSize - oldSize
    }
    return false
  }

  override recover(key: number): number {
    const index = recoveryIndex(key)
    const start = this.ranges[3 * index]
    if (start === undefined) return Number.NaN
    let pos = start + recoveryOffset(key)
    if (this.inverted) return pos
    for (let i = 0; i < 3 * index; i += 3) pos += this.ranges[i + 2]! - this.ranges[i + 1]!
    return pos
  }

  override touches(pos: number, key: number): boolean {
    const index = recoveryIndex(key)
    let at = 0
    return this.#some((start, size) => at++ === index && start <= pos && pos <= start + size)
  }

  override intersect(from: number, to: number): boolean {
    const first = Math.min(from, to)
    const last = Math.max(from, to)
    return this.#some((start, size) => start <= last && first <= start + size)
  }

  override toString(): string {
    return (this.inverted ? '-' : '') + JSON.stringify(this.ranges)
  }
}

/** The ends of a replaced range stay outside of what replaces it; the rest goes by the bias. */
function staysBefore(offset: number, oldSize: number, side: number): boolean {
  if (oldSize > 0 && offset === 0) return true
  if (oldSize > 0 && offset === oldSize) return false
  return side < 0
}

StepMap.register(ReplacePosMap)
