import type { NodeParent } from '../nodes/installed-members.ts'
import type { ResolvedPos } from './resolved-pos.ts'

const maxCached = 6

interface RecentPositions {
  readonly positions: ResolvedPos[]
  /** the place of the next one */
  next: number
}

/**
 * The last positions resolved in each tree: making and drawing one change resolves the same few
 * again and again. They hold on to the tree and to the elements that show it, so they go with it.
 */
const recentByRoot = new WeakMap<NodeParent, RecentPositions>()

export function findCachedPos(root: NodeParent, pos: number): ResolvedPos | undefined {
  return recentByRoot.get(root)?.positions.find($pos => $pos.pos === pos)
}

export function cachePos(root: NodeParent, $pos: ResolvedPos): void {
  let recent = recentByRoot.get(root)
  if (!recent) {
    recent = { positions: [], next: 0 }
    recentByRoot.set(root, recent)
  }
  recent.positions[recent.next] = $pos
  recent.next = (recent.next + 1) % maxCached
}
