import type { NodeParent } from '../nodes/installed-members.ts'

/** Few, because they are looked through one by one. */
const maxCached = 6

interface RecentPositions<Pos> {
  readonly positions: Pos[]
  /** the index at which the next one is stored, in place of the oldest */
  next: number
}

/**
 * The last positions resolved in each tree: making and drawing one change resolves the same few again and again.
 * Positions keep their tree and its elements in memory, so they go once nobody else has the tree.
 */
export class ResolveCache<Pos extends { readonly pos: number }> {
  readonly #recentByRoot = new WeakMap<NodeParent, RecentPositions<Pos>>()

  find(root: NodeParent, pos: number): Pos | undefined {
    return this.#recentByRoot.get(root)?.positions.find($pos => $pos.pos === pos)
  }

  add(root: NodeParent, $pos: Pos): void {
    let recent = this.#recentByRoot.get(root)
    if (!recent) {
      recent = { positions: [], next: 0 }
      this.#recentByRoot.set(root, recent)
    }
    recent.positions[recent.next] = $pos
    recent.next = (recent.next + 1) % maxCached
  }
}
