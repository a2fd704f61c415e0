import { Node as ModelNode } from '#office/model/nodes/node.ts'
import { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import { NodeBuilder } from './node-builder.ts'
import type { ParseOptions } from './parse-options.ts'

/**
 * Where parsed content is to go: into a new node of the type, one like the given, or to a position.
 */
export type ParsePlace = NodeType | ModelNode | ResolvedPos

interface OpenNodes {
  readonly root: NodeBuilder
  readonly top: NodeBuilder
}

export function openNodes(place: ParsePlace, options: ParseOptions): OpenNodes {
  const { preserveWhitespace } = options
  if (place instanceof ResolvedPos) return openNodesAround(place, options)
  const [type, attrs] = place instanceof ModelNode ? [place.type, place.attrs] : [place, null]
  const root = new NodeBuilder({ type, attrs, solid: true, preserveWhitespace }, options)
  return { root, top: root }
}

/** The nodes around a position, empty, each ready to take what fits at the position. */
function openNodesAround($pos: ResolvedPos, options: ParseOptions): OpenNodes {
  const { preserveWhitespace } = options
  let root: NodeBuilder | null = null
  let top: NodeBuilder | null = null
  for (let depth = 0; depth <= $pos.depth; depth++) {
    const node = $pos.node(depth)
    const { type, attrs } = node
    const match = node.contentMatchAt($pos.index(depth))
    const solid = depth === 0 || type.unbreakable
    const init = { type, attrs, match, solid, preserveWhitespace }
    top = top ? top.start(init) : new NodeBuilder(init, options)
    if (!top) break
    if (!root || type.unbreakable) root = top
  }
  if (!root || !top) throw new Error('No valid root NodeBuilder.')
  return { root, top }
}
