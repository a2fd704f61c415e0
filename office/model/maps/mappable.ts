import type { MixinBase } from '../nodes/mixin-base.ts'
import { type MappedRange, type MapResult, toMappedNodeRange, toMappedRange } from './map-result.ts'

export interface MappingOptions {
  /** a record of values other than positions that custom maps carry along, changing it in place */
  readonly map_custom?: Record<string, unknown>
}

/**
 * What moves positions: a change of the document, or several in a row. The sign of the bias tells to
 * which side a position sticks when the change happens exactly there; negative is before.
 */
export interface Mappable {
  isMappable(): boolean
  mapResult(pos: number, bias?: number, options?: MappingOptions): MapResult
  map(pos: number, bias?: number, options?: MappingOptions): number
  /** For the position at which a node starts: it goes with the node. */
  mapNodeResult(pos: number, bias?: number, options?: MappingOptions): MapResult
  mapNode(pos: number, bias?: number, options?: MappingOptions): number
  mapRange(from: number, to: number): MappedRange
  mapNodeRange(from: number, to: number): MappedRange
  invert(): Mappable
  /** Whether the range meets a change; touching one counts. */
  intersect(from: number, to: number): boolean
}

/** Makes a class mappable that gives `mapResult`, `map` and `invert`. */
export function MappableMixin<B extends MixinBase>(Base: B) {
  abstract class MappableClass extends Base implements Mappable {
    isMappable(): boolean {
      return true
    }

    mapResult(_pos: number, _bias?: number, _options?: MappingOptions): MapResult {
      throw new Error('Override me.')
    }

    map(_pos: number, _bias?: number, _options?: MappingOptions): number {
      throw new Error('Override me.')
    }

    mapNodeResult(pos: number, bias?: number, options?: MappingOptions): MapResult {
      return this.mapResult(pos, bias, options)
    }

    mapNode(pos: number, bias?: number, options?: MappingOptions): number {
      return this.map(pos, bias, options)
    }

    mapRange(from: number, to: number): MappedRange {
      return toMappedRange(this.mapResult(from, 1), this.mapResult(to, -1))
    }

    mapNodeRange(from: number, to: number): MappedRange {
      return toMappedNodeRange(this.mapNodeResult(from, 1), this.mapNodeResult(to, -1))
    }

    invert(): Mappable {
      throw new Error('Override me.')
    }

    intersect(_from: number, _to: number): boolean {
      return false
    }
  }
  return MappableClass
}
