import type { Node } from '../nodes/node.ts'
import type { Schema } from '../schema/schema.ts'
import { PosPath } from './pos-path.ts'

/**
 * What a position knows about the nodes around it, and how it compares to others. Depths are optional: the default is
 * the position's own depth, a negative one counts upwards from that, and one more than that means the node that starts
 * at the position.
 */
export abstract class ResolvedPosBase extends PosPath {
  #self: Node | null | undefined

  /** The node that starts at the position; null at the end of a content and inside a text. */
  get self(): Node | null {
    if (this.#self === undefined) {
      this.#self = this.atNodeBoundary ? this.parent.maybeChild(this.index()) : null
    }
    return this.#self
  }

  get root(): Node {
    return this.pathNode(0)!
  }

  /** Another name of `root`. */
  get doc(): Node {
    return this.root
  }

  /** The node whose content the position lies in. */
  get parent(): Node {
    return this.pathNode(this.depth)!
  }

  get schema(): Schema {
    // The root may also be a fragment or a slice, which have no type.
    const type = (this.root.firstChild ?? this.root).type
    if (!type) throw new Error('Failed to get schema.')
    return type.schema
  }

  protected resolveDepth(depth?: number | null): number {
    if (depth == null) return this.depth
    return depth < 0 ? this.depth + depth : depth
  }

  node(depth?: number | null): Node {
    const level = this.resolveDepth(depth)
    const node = level === this.depth + 1 ? this.self : this.pathNode(level)
    if (!node) throw new RangeError(`No node at given depth ${level}.`)
    return node
  }

  index(depth?: number | null): number {
    const level = this.resolveDepth(depth)
    const index = this.pathIndex(level)
    if (index === undefined) throw new RangeError(`No index at given depth ${level}.`)
    return index
  }

  /** The index of the first child that lies wholly after the position. */
  indexAfter(depth?: number | null): number {
    const level = this.resolveDepth(depth)
    const index = this.index(level)
    return level === this.depth && this.atNodeBoundary ? index : index + 1
  }

  get atNodeBoundary(): boolean {
    return this.innerOffset === 0
  }

  /** Where the content of the node at the depth starts. */
  start(depth?: number | null): number {
    const level = this.resolveDepth(depth)
    return level === 0 ? 0 : this.#startOfNode(level) + 1
  }

  end(depth?: number | null): number {
    const level = this.resolveDepth(depth)
    return this.start(level) + this.node(level).getContentSize()
  }

  /** Of the node that starts here, `before` and `after` both give this very position. `plusOne` leads behind it. */
  before(depth?: number | null): number {
    const level = this.resolveDepth(depth)
    if (level === 0) throw new RangeError('There is no position before the top-level node.')
    return level === this.depth + 1 ? this.pos : this.#startOfNode(level)
  }

  after(depth?: number | null): number {
    const level = this.resolveDepth(depth)
    if (level === 0) throw new RangeError('There is no position after the top-level node.')
    return level === this.depth + 1
      ? this.pos
      : this.#startOfNode(level) + this.node(level).nodeSize
  }

  #startOfNode(level: number): number {
    const start = this.pathOffset(level - 1)
    if (start === undefined) throw new RangeError(`No node at given depth ${level}.`)
    return start
  }

  get parentOffset(): number {
    return this.pos - this.start()
  }

  get atStart(): boolean {
    return this.pos === this.start()
  }

  get atEnd(): boolean {
    return this.pos === this.end()
  }

  /** The node behind the position; inside a text, the rest of that text. */
  get nodeAfter(): Node | null {
    const node = this.parent.maybeChild(this.index())
    return node && !this.atNodeBoundary ? node.cut(this.innerOffset) : node
  }

  get nodeBefore(): Node | null {
    const index = this.index()
    if (!this.atNodeBoundary) return this.parent.child(index).cut(0, this.innerOffset)
    return index === 0 ? null : this.parent.child(index - 1)
  }

  /** The depth of the deepest node that contains both positions. */
  commonDepth(other: ResolvedPosBase): number {
    const deepest = Math.min(this.depth, other.depth)
    let depth = 0
    while (depth < deepest && this.pathIndex(depth) === other.pathIndex(depth)) depth++
    return depth
  }

  /** Another name of `commonDepth`. */
  sameDepth(other: ResolvedPosBase): number {
    return this.commonDepth(other)
  }

  commonNode(other: ResolvedPosBase): Node {
    return this.node(this.commonDepth(other))
  }

  /** For positions of one tree, in which no two nodes have content that starts at the same place. */
  sameParent(other: ResolvedPosBase): boolean {
    return this.start() === other.start()
  }

  eq(other: ResolvedPosBase): boolean {
    return this.pos === other.pos && this.root === other.root
  }

  /**
   * Whether this is the place of `other` in the tree after or before a change: the same node there,
   * and every rebuilt node around it still shown by the same element.
   */
  eqChanged(other: ResolvedPosBase): boolean {
    if (this.eq(other)) return true
    const isBesideNode = this.self !== null || other.self !== null
    if (!isBesideNode && this.parentOffset !== other.parentOffset) return false
    const isSameNode = isBesideNode ? this.self === other.self : this.parent === other.parent
    if (!isSameNode || this.depth !== other.depth) return false

    for (let depth = 0; depth <= this.depth; depth++) {
      const node = this.node(depth)
      const otherNode = other.node(depth)
      if (node === otherNode) return true
      if (node.dom !== otherNode.dom) return false
    }
    return true
  }

  /** Like `eqChanged`, but only the nearest node is compared, and may have been rebuilt, too. */
  eqChangedLoose(other: ResolvedPosBase): boolean {
    if (this.pos === other.pos) return true
    let node = this.self
    let otherNode = other.self
    if (!node || !otherNode) {
      const isInText = (node?.isText ?? true) && (otherNode?.isText ?? true)
      if (!isInText || this.parentOffset !== other.parentOffset) return false
      node = this.parent
      otherNode = other.parent
    }
    return node === otherNode || (node.dom !== null && node.dom === otherNode.dom)
  }

  override toString(): string {
    const names: string[] = []
    for (let depth = 1; depth <= this.depth; depth++) {
      names.push(`${this.node(depth).name}_${this.index(depth - 1)}`)
    }
    return `${names.join('/')}:${this.parentOffset}`
  }
}
