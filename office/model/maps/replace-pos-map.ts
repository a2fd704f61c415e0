import type { MapResult } from './map-result.ts'
import { MappableMixin } from './mappable.ts'
import { ReplaceRangesMap } from './replace-ranges-map.ts'
import type { PosMap } from './step-map.ts'

/** The positions of a document in which ranges were replaced. */
export class ReplacePosMap extends MappableMixin(ReplaceRangesMap) implements PosMap {
  static override mapType = 'pos'
  static override mapId = 'replacePos'
  static readonly empty = new ReplacePosMap()

  /** Steps that change no position share one map. */
  static create(ranges: readonly number[], inverted = false): ReplacePosMap {
    return ranges.length === 0 ? ReplacePosMap.empty : new ReplacePosMap(ranges, inverted)
  }

  override isMappable(): boolean {
    return this.ranges.length > 0
  }

  override mapResult(pos: number, bias?: number): MapResult {
    return this.run(pos, bias, false)
  }

  override map(pos: number, bias?: number): number {
    return this.run(pos, bias, false).pos
  }

  override mapNodeResult(pos: number, bias?: number): MapResult {
    return this.run(pos, bias, true)
  }

  override mapNode(pos: number, bias?: number): number {
    return this.run(pos, bias, true).pos
  }

  override invert(): ReplacePosMap {
    return new ReplacePosMap(this.ranges, !this.inverted)
  }

  override intersect(from: number, to: number): boolean {
    const first = Math.min(from, to)
    const last = Math.max(from, to)
    return this.some((start, size) => start <= last && first <= start + size)
  }

  override toString(): string {
    return (this.inverted ? '-' : '') + JSON.stringify(this.ranges)
  }
}

ReplacePosMap.register()
