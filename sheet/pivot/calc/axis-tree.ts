import type { PivotCache } from '../cache/pivot-cache.ts'
import type { PivotField } from '../table/pivot-field.ts'
import { SlotTable } from './slot-table.ts'

/** A combination of items that some record has along an axis. The values field has no level here. */
export interface AxisNode {
  /** Parents have smaller ones than their children. */
  readonly id: number
  readonly parent: AxisNode | null
  /** the shared index of the last level's item, −1 at the root */
  readonly item: number
  /**
   * By their items, in the order in which the records have them. Null where there are none, as for
   * most nodes.
   */
  children: Map<number, AxisNode> | null
  /** of records that the filters let through */
  recordCount: number
}

/** of nodes without records */
export const noId = -1

export interface AxisTree {
  /** The root is the first. */
  readonly nodes: readonly AxisNode[]
  /** For each record, the id of its deepest node */
  readonly leaves: Uint32Array
}

export function createNode(id: number, parent: AxisNode | null, item: number): AxisNode {
  return { id, parent, item, children: null, recordCount: 0 }
}

/**
 * Goes through the records once for each field, which costs less than going down a tree for each record.
 * `passes` has a 1 for each record that the filters let through; the others get nodes, too, but don't count.
 */
export function buildAxisTree(
  cache: PivotCache,
  fields: readonly PivotField[],
  passes: Uint8Array,
): AxisTree {
  const { count, columns } = cache.records
  const dataFields = cache.getDataFields()
  const nodes = [createNode(0, null, -1)]
  const leaves = new Uint32Array(count)
  for (const field of fields) {
    const base = cache.getBaseField(field.id)
    const column = columns[dataFields.indexOf(base)]
    if (!column) throw new Error(`Pivot field '${field.getName()}' has no values`)
    const groups = field.getBaseToGroupIndexMap(cache)
    const itemCount = Math.max(field.listValues().length, base.sharedItems.items.length)
    const first = nodes.length
    const slots = new SlotTable(first, itemCount)
    for (let record = 0; record < count; record++) {
      const value = column[record]!
      const group = groups ? groups[value]! : value
      // A value that is in no group stands for itself.
      const item = group < 0 ? value : group
      const parent = leaves[record]!
      const id = first + slots.add(parent, item)
      if (id === nodes.length) {
        const outer = nodes[parent]!
        const node = createNode(id, outer, item)
        nodes.push(node)
        outer.children ??= new Map()
        outer.children.set(item, node)
      }
      leaves[record] = id
    }
  }
  countRecords(nodes, leaves, passes)
  return { nodes, leaves }
}

function countRecords(nodes: readonly AxisNode[], leaves: Uint32Array, passes: Uint8Array): void {
  for (let record = 0; record < leaves.length; record++) {
    nodes[leaves[record]!]!.recordCount += passes[record]!
  }
  for (let id = nodes.length - 1; id > 0; id--) {
    const { parent, recordCount } = nodes[id]!
    parent!.recordCount += recordCount
  }
}
