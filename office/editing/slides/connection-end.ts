import type { Node } from '#office/model/nodes/node.ts'
import type { PlacedObject } from '#office/model/selection/placed-object.ts'

/** The object that one end of a line is tied to, and where on its outline. */
export interface ConnectionEnd extends PlacedObject {
  readonly cxnId: string
  readonly cxnIndex: number
}

/** Nothing when that end is free, or when it names an object that isn't there or that takes no lines. */
export function getLineConnectionEnd(
  lineBox: Node,
  /** the objects around the line, by their ids */
  idMap: ReadonlyMap<string, PlacedObject>,
  atStart: boolean,
): ConnectionEnd | undefined {
  const line = lineBox.queryNode('Line', true)!
  const end = atStart ? 'start' : 'end'
  const cxnId = line.getAttrValue<string>(`cxn_${end}_id`)
  const target = cxnId ? idMap.get(cxnId) : undefined
  if (!cxnId || !target?.node.is('FloatingObject') || !target.node.type.connectable) {
    return undefined
  }
  return { ...target, cxnId, cxnIndex: line.getAttrValue<number>(`cxn_${end}_index`) ?? 0 }
}
