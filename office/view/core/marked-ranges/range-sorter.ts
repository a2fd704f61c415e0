import { remove } from 'es-toolkit'
import { partitionPoint } from '#common/partition-point.ts'
import type { MarkedObject, SortPoint } from './marked-object.ts'

/** The ends of all marked objects, by ascending position. */
export class RangeSorter {
  readonly sorted: SortPoint[] = []

  /** The index of the first point at or after the position. */
  find(pos: number): number {
    return partitionPoint(this.sorted, ({ at }) => at < pos)
  }

  insert(point: SortPoint): void {
    this.sorted.splice(this.find(point.at), 0, point)
  }

  /** Takes out the object's point nearest to the position: the object may have moved since the last `resort`. */
  remove(pos: number, range: MarkedObject): void {
    const { sorted } = this
    const start = this.find(pos)
    for (let distance = 0; distance <= sorted.length; distance++) {
      for (const index of [start - 1 - distance, start + distance]) {
        if (sorted[index]?.range !== range) continue
        sorted.splice(index, 1)
        return
      }
    }
  }

  removeAll(ranges: ReadonlySet<MarkedObject>): void {
    remove(this.sorted, ({ range }) => ranges.has(range))
  }

  /** After the objects have moved. */
  resort(): void {
    for (const point of this.sorted) point.at = point.range.getPos(point.type)
    this.sorted.sort((a, b) => a.at - b.at)
  }
}
