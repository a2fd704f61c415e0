import type { KindName, KindPath } from '../schema/kinds.ts'
import type { Node } from './node.ts'

export interface FoundNode {
  readonly node: Node
  /** from the start of the searched container's content */
  readonly offset: number
}

interface Container {
  getContent(): readonly Node[]
}

export function findByPath(container: Container, path: KindPath): FoundNode | null {
  for (const found of nodesOnPath(container, path)) return found
  return null
}

export function findAllByPath(container: Container, path: KindPath): FoundNode[] {
  return [...nodesOnPath(container, path)]
}

function nodesOnPath(container: Container, path: KindPath): Iterable<FoundNode> {
  const names = path.split('/') as KindName[]
  if (!path.startsWith('/')) return descendantsOnPath(container, names, 0)
  const [_beforeSlash, ...rest] = names
  return childrenOnPath(container, rest, 0)
}

/** The first name is met at any depth, in document order. */
function* descendantsOnPath(
  container: Container,
  names: readonly KindName[],
  start: number,
): Generator<FoundNode, void> {
  const [name, ...rest] = names
  if (!name) return
  let offset = start
  for (const node of container.getContent()) {
    if (node.is(name)) yield* endsOfPath({ node, offset }, rest)
    if (node.childCount > 0) yield* descendantsOnPath(node, names, offset + 1)
    offset += node.nodeSize
  }
}

function* childrenOnPath(
  container: Container,
  [name, ...rest]: readonly KindName[],
  start: number,
): Generator<FoundNode, void> {
  if (!name) return
  let offset = start
  for (const node of container.getContent()) {
    if (node.is(name)) yield* endsOfPath({ node, offset }, rest)
    offset += node.nodeSize
  }
}

/** What the rest of the path leads to below a node on it: the node itself when nothing is left. */
function endsOfPath(found: FoundNode, rest: readonly KindName[]): Iterable<FoundNode> {
  return rest.length > 0 ? childrenOnPath(found.node, rest, found.offset + 1) : [found]
}
