import type { NodeParent } from '../nodes/installed-members.ts'
import type { ResolvedPos } from './resolved-pos.ts'

const maxCached = 6

/**
 * The last positions that were resolved, in whatever document: making and drawing one change resolves the
 * same few again and again. They hold on to their trees and to the elements that show them.
 */
const cached: ResolvedPos[] = []
let nextPlace = 0

export function findCachedPos(root: NodeParent, pos: number): ResolvedPos | undefined {
  return cached.find($pos => $pos.pos === pos && $pos.root === root)
}

export function cachePos($pos: ResolvedPos): void {
  cached[nextPlace] = $pos
  nextPlace = (nextPlace + 1) % maxCached
}

/** For when a document goes, so that its tree can. */
export function clearResolveCache(): void {
  cached.length = 0
  nextPlace = 0
}
