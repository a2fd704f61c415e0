import type { NodeParent } from '../nodes/installed-members.ts'
import type { Node } from '../nodes/node.ts'

/**
 * Three entries for every depth, from the root at 0 down to the node that directly holds the
 * position: the node, the index of its child that contains the position or starts there, and where
 * that child starts, counted from the root. At the end of a content the index is the child count.
 */
export type Path = readonly PathEntry[]
type PathEntry = Node | number

const entriesPerDepth = 3

/** A place in a tree, with the way there. */
export abstract class PosPath {
  readonly pos: number
  readonly path: Path

  constructor(pos: number, path: Path) {
    if (path.length === 0 || path.length % entriesPerDepth !== 0) {
      throw new RangeError(`Invalid path length: ${path.length}`)
    }
    this.pos = pos
    this.path = path
  }

  get depth(): number {
    return this.path.length / entriesPerDepth - 1
  }

  /** The node that the path goes through at the depth. */
  protected pathNode(depth: number): Node | undefined {
    return this.path[entriesPerDepth * depth] as Node | undefined
  }

  protected pathIndex(depth: number): number | undefined {
    return this.path[entriesPerDepth * depth + 1] as number | undefined
  }

  protected pathOffset(depth: number): number | undefined {
    return this.path[entriesPerDepth * depth + 2] as number | undefined
  }

  /** How far into a text the position lies; 0 between nodes. */
  get innerOffset(): number {
    return this.pos - this.pathOffset(this.depth)!
  }
}

/** A position for stepping through a tree, which may also start inside a leaf. */
export class PlainPosPath extends PosPath {
  static resolve(root: NodeParent, pos: number): PlainPosPath {
    return new PlainPosPath(pos, followOffset([], root, 0, pos))
  }

  /** The nodes that the path goes through, each with the index of the child in which it goes on. */
  toLevels(): { parent: Node; index: number }[] {
    return Array.from({ length: this.depth + 1 }, (_, depth) => ({
      parent: this.pathNode(depth)!,
      index: this.pathIndex(depth)!,
    }))
  }
}

/** The start of a path, down to the depth. */
export function cutPath(path: Path, depth: number): Path {
  return path.slice(0, entriesPerDepth * (depth + 1))
}

/** The path with another child at its end. `start` is where that child starts. */
export function withLastChild(path: Path, index: number, start: number): Path {
  return [...path.slice(0, -2), index, start]
}

/**
 * Goes on from a path through `root`, whose content starts at `start`, to an offset in that
 * content. Fragments and slices may be roots too; only what they share with nodes is asked of depth
 * 0.
 */
export function followOffset(path: Path, root: NodeParent, start: number, offset: number): Path {
  const size = root.getContentSize()
  if (!(offset >= 0 && offset <= size)) {
    throw new RangeError(`Offset ${offset} out of range [0, ${size}].`)
  }
  const followed = [...path]
  let node = root as Node
  let contentStart = start
  let rest = offset
  for (;;) {
    const { index, offset: childOffset } = node.findIndex(rest)
    followed.push(node, index, contentStart + childOffset)
    if (childOffset === rest) return followed
    const child = node.child(index)
    if (child.isText) return followed
    node = child
    contentStart += childOffset + 1
    rest -= childOffset + 1
  }
}

/**
 * Like `followOffset`, but by the indexes of children. All but the last are entered, and the path ends before the last.
 */
export function followIndexes(
  path: Path,
  root: NodeParent,
  start: number,
  indexes: number | readonly number[],
): Path {
  const list = typeof indexes === 'number' ? [indexes] : indexes
  if (path.length === 0 && list.length === 0) {
    throw new RangeError('Invalid to resolve empty index array on empty path.')
  }
  const followed = [...path]
  let node = root as Node
  let contentStart = start
  for (const [i, index] of list.entries()) {
    if (i > 0) {
      node = node.child(list[i - 1]!)
      if (node.isLeaf) {
        throw new RangeError(`Invalid to resolve index inside leaf node ${node.name}.`)
      }
    }
    const { childCount } = node
    if (!(index >= 0 && index <= childCount)) {
      // The odd brace stays: those who embed the engine may look for this text.
      const place = i > 0 ? ` in node ${node.name}}` : ''
      throw new RangeError(`Index ${index} out of range [0, ${childCount}]${place}.`)
    }
    const offset = contentStart + node.offsetAt(index)
    followed.push(node, index, offset)
    contentStart = offset + 1
  }
  return followed
}
