import { type MappedRange, type MapResult, toMappedNodeRange, toMappedRange } from './map-result.ts'

export interface MappingOptions {
  /**
   * A record of values other than positions, which custom maps change in place. Only `mapResult` and
   * `mapNodeResult` are sure to carry it along.
   */
  readonly map_custom?: Record<string, unknown>
}

/**
 * What moves positions: a change of the document, or several in a row. The sign of the bias tells
 * to which side a position sticks when the change happens exactly there; negative is before. Without a bias it is after.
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

/** What follows from the mapping of single positions. */
export abstract class MappableBase implements Mappable {
  abstract isMappable(): boolean
  abstract mapResult(pos: number, bias?: number, options?: MappingOptions): MapResult
  abstract mapNodeResult(pos: number, bias?: number, options?: MappingOptions): MapResult
  abstract invert(): Mappable

  map(pos: number, bias?: number, options?: MappingOptions): number {
    return this.mapResult(pos, bias, options).pos
  }

  mapNode(pos: number, bias?: number, options?: MappingOptions): number {
    return this.mapNodeResult(pos, bias, options).pos
  }

  mapRange(from: number, to: number): MappedRange {
    return toMappedRange(this.mapResult(from, 1), this.mapResult(to, -1))
  }

  mapNodeRange(from: number, to: number): MappedRange {
    return toMappedNodeRange(this.mapNodeResult(from, 1), this.mapNodeResult(to, -1))
  }

  /** Content that only moved is still the same: none but replacements count as changes. */
  intersect(_from: number, _to: number): boolean {
    return false
  }
}
