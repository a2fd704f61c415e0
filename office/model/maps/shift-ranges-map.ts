import { signOf } from '../values/numbers.ts'
import { compareToBoundary, type MapResult } from './map-result.ts'
import { RangesMap } from './ranges-map.ts'

// Moved blocks as triples (start, size, target): the block ends up before what stood at the target.
// A target inside the block or at its end moves nothing.

type ShiftTriple = readonly [start: number, size: number, target: number]

/** A move seen as two neighbouring blocks, split at `split`, that change places. */
interface ShiftRangeInfo {
  readonly start: number
  readonly size: number
  readonly target: number
  /** behind the moved block */
  readonly end: number
  /** where the affected span starts and ends */
  readonly from: number
  readonly to: number
  readonly split: number
  /** the block moves towards the start */
  readonly forward: boolean
}

/** The triple that moves the block back. */
function invertRange(start: number, size: number, target: number): ShiftTriple | null {
  if (target < start) return [target, size, start + size]
  return target > start + size ? [target - size, size, start] : null
}

function calcRangeInfo(
  start: number,
  size: number,
  target: number,
  inverted = false,
): ShiftRangeInfo | null {
  if (inverted) {
    const range = invertRange(start, size, target)
    return range && calcRangeInfo(...range)
  }
  const end = start + size
  const block = { start, size, target, end }
  if (target < start) return { ...block, from: target, to: end, split: start, forward: true }
  if (target > end) return { ...block, from: start, to: target, split: end, forward: false }
  return null
}

/** Entries of a list that were moved in turn; inverted, the moves are taken back in turn. */
export class ShiftRangesMap extends RangesMap {
  static readonly calcRangeInfo = calcRangeInfo
  static readonly invertRange = invertRange

  override mapResult(pos: number, bias?: number): MapResult {
    return { pos: this.#run(pos, bias, false), deleted: false }
  }

  override mapNodeResult(pos: number, bias?: number): MapResult {
    return { pos: this.#run(pos, bias, true), deleted: false }
  }

  #run(pos: number, bias: number | undefined, isNode: boolean): number {
    const { ranges, inverted } = this
    const side = signOf(bias)
    let mapped = pos
    for (let i = 0; i < ranges.length; i += 3) {
      const at = inverted ? ranges.length - 3 - i : i
      const info = calcRangeInfo(ranges[at]!, ranges[at + 1]!, ranges[at + 2]!, inverted)
      if (info) mapped = shift(mapped, info, side, isNode)
    }
    return mapped
  }

  override invert(): ShiftRangesMap {
    return new ShiftRangesMap(this.ranges, !this.inverted)
  }
}

function shift(pos: number, info: ShiftRangeInfo, side: number, isNode: boolean): number {
  const { from, to, split, forward } = info
  if (compareToBoundary(pos, from, side, isNode) <= 0) return pos
  if (compareToBoundary(pos, to, side, isNode) >= 0) return pos
  const toSplit = compareToBoundary(pos, split, side, isNode)
  if (toSplit < 0) return pos + to - split
  if (toSplit > 0) return pos - (split - from)
  // Between the blocks: it stays with the one that wasn't moved.
  return forward ? to : from
}
