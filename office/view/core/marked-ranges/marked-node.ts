/*
 * Marks a node by a single sort point, with no class or element to draw.
 */
import type { Mappable } from '#office/model/maps/mappable.ts'
import { MarkedObject, type SortPoint } from './marked-object.ts'

/** Stays with the node that starts at its position. */
export class MarkedNode extends MarkedObject {
  readonly isMarkedNode = true

  getPos(): number {
    return this.from
  }

  getRangeSorterObjs(): SortPoint[] {
    return [{ type: 'node', at: this.from, range: this }]
  }

  map(mapping: Mappable): boolean {
    // `from` moves even when the node is deleted, so `onRemove` hears the mapped position.
    const { pos, deleted } = mapping.mapNodeResult(this.from, 1)
    this.from = pos
    return !deleted
  }
}
