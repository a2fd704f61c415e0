import type { Node } from '../nodes/node.ts'
import { STATE_NONE } from './ranks.ts'

interface OpenNode {
  readonly node: Node
  /** of the child whose turn it is */
  index: number
  readonly update: (child: Node) => void
}

/**
 * The part of a walk that was put off, so that the first page of a long document needn't wait for the state
 * of the last one. It goes on in the order of the document, because lists count their items.
 */
export class DeferredStates {
  /** the innermost last */
  readonly #open: OpenNode[] = []

  /** Has the children of the node wait. */
  add(node: Node, update: (child: Node) => void): void {
    this.#open.push({ node, index: 0, update })
  }

  /** Goes on, child by child, until the node has its state. Nothing happens unless its parent's children wait here. */
  *approach(node: Node): Generator<void, void> {
    const parent = node.getState('parent')
    if (!this.#open.some(open => open.node === parent)) return
    while (node.state_rank !== STATE_NONE && this.#open.length > 0) {
      this.#step()
      yield
    }
  }

  finish(): void {
    while (this.#open.length > 0) this.#step()
  }

  #step(): void {
    const open = this.#open.at(-1)!
    const child = open.node.maybeChild(open.index)
    open.index++
    if (child) open.update(child)
    else this.#open.pop()
  }
}
