import type { Node } from '../nodes/node.ts'

/** An object and where it is in the document. */
export interface PlacedObject {
  readonly node: Node
  readonly pos: number
}
