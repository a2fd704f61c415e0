import { compareToBoundary, type MapResult } from './map-result.ts'
import { readRanges, StepMap, type StepMapJson } from './step-map.ts'

type Triple = [start: number, size: number, other: number]

/** Moved nodes: where each stood in the old document and where it stands in the new one. */
export class ShiftPosMap extends StepMap {
  static override readonly mapId = 'shiftPos'
  static readonly empty = new ShiftPosMap()

  /** triples (old position, size, new position), sorted */
  readonly oldRanges: readonly number[]
  /** triples (new position, size, old position), sorted */
  readonly newRanges: readonly number[]

  /** Takes triples (old position, size, new position) in any order. */
  constructor(ranges: readonly number[] = []) {
    super()
    const triples: Triple[] = []
    for (let i = 0; i + 2 < ranges.length; i += 3) {
      triples.push([ranges[i]!, ranges[i + 1]!, ranges[i + 2]!])
    }
    this.oldRanges = sortTriples(triples)
    this.newRanges = sortTriples(triples.map(([from, size, to]) => [to, size, from]))
  }

  /** Of lists that are sorted already, as another map has them. */
  static from(oldRanges: readonly number[], newRanges: readonly number[]): ShiftPosMap {
    return Object.assign(new ShiftPosMap(), { oldRanges, newRanges })
  }

  static fromJSON(json: StepMapJson): ShiftPosMap {
    return ShiftPosMap.from(readRanges(json.oldRanges), readRanges(json.newRanges))
  }

  override toJSON(): StepMapJson {
    return { id: ShiftPosMap.mapId, oldRanges: this.oldRanges, newRanges: this.newRanges }
  }

  override isMappable(): boolean {
    return this.oldRanges.length > 0
  }

  override mapResult(pos: number, bias?: number): MapResult {
    return { pos: this.map(pos, bias), deleted: false }
  }

  override map(pos: number, bias?: number): number {
    return this.#run(pos, bias, false)
  }

  override mapNodeResult(pos: number, bias?: number): MapResult {
    return { pos: this.mapNode(pos, bias), deleted: false }
  }

  override mapNode(pos: number, bias?: number): number {
    return this.#run(pos, bias, true)
  }

  #run(pos: number, bias = 1, isNode: boolean): number {
    const { oldRanges, newRanges } = this
    // First where the position is without the moved nodes, then pushed by those that now stand before it.
    let mapped = pos
    for (let i = 0; i < oldRanges.length; i += 3) {
      const start = oldRanges[i]!
      const size = oldRanges[i + 1]!
      if (compareToBoundary(pos, start, bias, isNode) <= 0) break
      if (compareToBoundary(pos, start + size, bias, isNode) < 0) {
        return oldRanges[i + 2]! + pos - start
      }
      mapped -= size
    }
    for (let i = 0; i < newRanges.length; i += 3) {
      // At a node's new place even a plain position has to choose a side.
      if (compareToBoundary(mapped, newRanges[i]!, bias, true) < 0) break
      mapped += newRanges[i + 1]!
    }
    return mapped
  }

  override invert(): ShiftPosMap {
    return ShiftPosMap.from(this.newRanges, this.oldRanges)
  }

  override toString(): string {
    return `${JSON.stringify(this.oldRanges)}\n${JSON.stringify(this.newRanges)}`
  }
}

function sortTriples(triples: readonly Triple[]): number[] {
  return [...triples].sort((a, b) => a[0] - b[0]).flat()
}

StepMap.register(ShiftPosMap)
