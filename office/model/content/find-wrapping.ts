import type { AttrValues } from '../attrs/attr-values.ts'
import type { NodeType } from '../schema/node-type.ts'
import type { ContentMatch, TypeWithAttrs } from './content-match.ts'

interface Entry {
  readonly match: ContentMatch
  /** the entry around this one */
  readonly via: Entry | null
}

/** Searches level by level, so that the first way found is a shortest one. */
export function findWrapping(
  start: ContentMatch,
  type: NodeType,
  attrs?: AttrValues | null,
): TypeWithAttrs[] | undefined {
  const queue: Entry[] = [{ match: start, via: null }]
  const queued = new Set<NodeType>()
  // The queue grows while it is walked.
  for (const entry of queue) {
    const { match, via } = entry
    if (match.matchType(type, attrs)) return wrappersOf(entry)
    for (const possible of match.possibleContent()) {
      const inner = possible.type
      if (inner.isLeaf || !inner.allowContentMatchInside || queued.has(inner)) continue
      const innerAttrs = inner.computeAttrs(possible.attrs)
      // A wrapper within another one is its only child, so nothing else that the outer one requires may be missing.
      if (via && !match.matchType(inner, innerAttrs)?.validEnd()) continue
      queue.push({ match: inner.contentExpr.start(innerAttrs), via: entry })
      queued.add(inner)
    }
  }
  return undefined
}

function wrappersOf(innermost: Entry): TypeWithAttrs[] {
  const wrappers: TypeWithAttrs[] = []
  for (let entry = innermost; entry.via; entry = entry.via) {
    wrappers.unshift({ type: entry.match.expr.nodeType, attrs: entry.match.attrs })
  }
  return wrappers
}
