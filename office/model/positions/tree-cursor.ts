import type { NodeParent } from '../nodes/installed-members.ts'
import type { Node } from '../nodes/node.ts'
import { PlainPosPath } from './pos-path.ts'

interface Level {
  readonly parent: NodeParent
  /** of the child after the cursor */
  index: number
}

/**
 * Steps through a tree, over and into its nodes, and changes in place as it does. Once it has left
 * the root it is at its end.
 */
export class TreeCursor {
  readonly #levels: Level[]
  #pos: number

  private constructor(pos: number, levels: Level[]) {
    this.#pos = pos
    this.#levels = levels
  }

  /** Inside a text the cursor stands before it, or with a positive bias behind it. */
  static create(root: NodeParent, pos: number, bias = -1): TreeCursor {
    const path = PlainPosPath.resolve(root, pos)
    const { innerOffset } = path
    const cursor = new TreeCursor(pos - innerOffset, path.toLevels())
    if (innerOffset > 0 && bias > 0) cursor.move(1, cursor.node!)
    return cursor
  }

  clone(): TreeCursor {
    return new TreeCursor(
      this.#pos,
      this.#levels.map(level => ({ ...level })),
    )
  }

  get depth(): number {
    return this.#levels.length
  }

  get isAtEnd(): boolean {
    return this.#levels.length === 0
  }

  get pos(): number {
    return this.isAtEnd ? -1 : this.#pos
  }

  get index(): number {
    return this.#levels.at(-1)?.index ?? -1
  }

  get parent(): NodeParent | null {
    return this.#levels.at(-1)?.parent ?? null
  }

  get parentNode(): Node | null {
    const { parent } = this
    return parent && 'type' in parent ? parent : null
  }

  /** The node after the cursor. */
  get node(): Node | null {
    return this.parent?.maybeChild(this.index) ?? null
  }

  // The three steps that `next` and `prev` choose from. The node has to be the one beside the cursor in that direction.

  move(direction: number, node: Node): void {
    this.#pos += direction * node.nodeSize
    this.#shiftIndex(direction)
  }

  enter(direction: number, node: Node): void {
    this.#pos += direction
    if (direction < 0) this.#shiftIndex(-1)
    this.#levels.push({ parent: node, index: direction > 0 ? 0 : node.childCount })
  }

  leave(direction: number): void {
    this.#pos += direction
    this.#levels.pop()
    if (direction > 0) this.#shiftIndex(1)
  }

  #shiftIndex(change: number): void {
    const level = this.#levels.at(-1)
    if (level) level.index += change
  }

  next(skipChildren = false): this {
    if (this.isAtEnd) return this
    const { node } = this
    if (!node) this.leave(1)
    else if (skipChildren || node.isLeaf) this.move(1, node)
    else this.enter(1, node)
    return this
  }

  prev(skipChildren = false): this {
    if (this.isAtEnd) return this
    const node = this.index > 0 ? this.parent!.child(this.index - 1) : null
    if (!node) this.leave(-1)
    else if (skipChildren || node.isLeaf) this.move(-1, node)
    else this.enter(-1, node)
    return this
  }

  walk(direction: number, skipChildren?: boolean): this {
    return direction > 0 ? this.next(skipChildren) : this.prev(skipChildren)
  }
}
