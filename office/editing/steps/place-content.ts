import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { ContentMatch, TypeWithAttrs } from '#office/model/content/content-match.ts'
import { filterSet } from '#office/model/marks/mark-set.ts'
import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { Slice } from '#office/model/nodes/slice.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'

/** Content that is to follow `$from` inside its node at some depth. */
export interface PlacedContent {
  readonly depth: number
  /** all that was placed there, that of deeper open nodes first */
  readonly content: Fragment
  /** how many levels the content is open at its end */
  readonly openRight: number
}

/** What may follow the position inside its node at the depth. */
export function matchAfter($from: ResolvedPos, depth: number): ContentMatch | null {
  return $from.node(depth).contentMatchAt($from.indexAfter(depth))
}

/** The first node of the slice's content, or further down on its left edge. */
function leftEdgeNode(slice: Slice, level: number): Node {
  let node = slice.firstChild!
  for (let i = 1; i < level; i++) node = node.firstChild!
  return node
}

/**
 * Puts the slice's content, from the deepest open node outwards, at the depths of `$from` that take it: the result has each
 * placement at the index of its depth. What fits nowhere goes one level up inside a copy of its own node, and from the top
 * inside wrappers. Levels count the slice's open nodes, of which 0 is the slice itself.
 */
export function placeContent(
  $from: ResolvedPos,
  slice: Slice,
): readonly (PlacedContent | undefined)[] {
  const placed: (PlacedContent | undefined)[] = []
  let target = $from.depth
  /** what found no place on the level before, in its own node */
  let carried: Node | null = null
  const contentWithCarried = (level: number): Fragment => {
    const content = contentOfLevel(slice, level)
    return carried ? content.prepend(carried) : content
  }

  for (let level = slice.openLeft; level > 0; level--) {
    const owner = leftEdgeNode(slice, level)
    const content = contentWithCarried(level)
    const place = findPlacement($from, placed, target, content)
    if (!place || fitsDeeperLater($from, slice, level, target, place.depth)) {
      carried = content.size > 0 ? wrapContent(owner, content) : null
      continue
    }
    const { depth } = place
    if (place.content.size > 0) placed[depth] = { ...place, openRight: 0 }
    carried = null
    target = owner.type === $from.node(depth).type ? depth - 1 : depth
  }

  const top = contentWithCarried(0)
  const place = top.size > 0 ? placeTop($from, placed, target, top, slice.openRight) : null
  if (place && place.content.size > 0) placed[place.depth] = place
  return placed
}

/** Places the content as it is or, if it fits nowhere so, in ever more wrappers, which are open at the end as well. */
function placeTop(
  $from: ResolvedPos,
  placed: readonly (PlacedContent | undefined)[],
  target: number,
  top: Fragment,
  openRight: number,
): PlacedContent | null {
  const place = findPlacement($from, placed, target, top)
  if (place) return { ...place, openRight }
  let content = top
  for (const [index, wrapper] of findWrappers($from, top).toReversed().entries()) {
    content = Fragment.from(wrapContent(wrapper, content))
    const wrapped = findPlacement($from, placed, target, content)
    if (wrapped) return { ...wrapped, openRight: openRight + index + 1 }
  }
  return null
}

/** What the slice itself has on a level, without the node that is opened on the level below. */
function contentOfLevel(slice: Slice, level: number): Fragment {
  const { content } = level > 0 ? leftEdgeNode(slice, level) : slice
  return level < slice.openLeft ? content.cutByIndex(1) : content
}

function findPlacement(
  $from: ResolvedPos,
  placed: readonly (PlacedContent | undefined)[],
  target: number,
  content: Fragment,
): Omit<PlacedContent, 'openRight'> | null {
  for (let depth = target; depth >= 0; depth--) {
    const before = placed[depth]?.content ?? Fragment.empty
    const match = matchAfter($from, depth)?.matchFragment(before)
    if (!match) continue
    const filler = match.fillBefore(content)
    if (filler) return { depth, content: before.append(filler, content) }
    const stripped = stripRefusedMarks(match, content)
    if (stripped) return { depth, content: before.append(stripped) }
  }
  return null
}

/** The nodes without the marks that they may not have here; nothing when that doesn't make them fit. */
function stripRefusedMarks(start: ContentMatch, content: Fragment): Node[] | null {
  if (content.content.every(node => node.marks.length === 0)) return null
  const nodes: Node[] = []
  let match: ContentMatch | null = start
  for (const node of content.content) {
    const { marks } = node
    const allowed = filterSet(marks, ({ type }) => match!.allowsMark(type))
    const stripped: Node = node.mark(allowed)
    match = match.matchNode(stripped)
    if (!match) return null
    nodes.push(stripped)
  }
  return nodes
}

/** Whether a node further out on the slice's left edge can go deeper than the depth that was found. */
function fitsDeeperLater(
  $from: ResolvedPos,
  slice: Slice,
  level: number,
  target: number,
  found: number,
): boolean {
  for (let depth = target; depth > found; depth--) {
    const match = matchAfter($from, depth)
    for (let outer = level - 1; match && outer >= 0; outer--) {
      if (match.matchNode(leftEdgeNode(slice, outer))) return true
    }
  }
  return false
}

/**
 * The nodes, from the outside in, that make the content fit into the top node; where none do, into one of the nodes around
 * the place, the innermost first. Loose text gets a paragraph between blocks this way.
 */
function findWrappers($from: ResolvedPos, content: Fragment): readonly TypeWithAttrs[] {
  const { type, attrs } = content.firstChild!
  const findAt = (match: ContentMatch | null): readonly TypeWithAttrs[] => {
    const wrapping = match?.findWrapping(type, attrs) ?? []
    const inner = wrapping.at(-1)
    return inner?.type.contentExpr.matches(attrsOf(inner), content) ? wrapping : []
  }
  let wrappers = findAt($from.node(0).contentMatchAt($from.index(0)))
  for (let depth = $from.depth; wrappers.length === 0 && depth > 0; depth--) {
    wrappers = findAt(matchAfter($from, depth))
  }
  return wrappers
}

function attrsOf({ type, attrs }: TypeWithAttrs): AttrValues {
  return attrs ?? type.computeAttrs()
}

function wrapContent(owner: TypeWithAttrs, content: Fragment): Node {
  const { type } = owner
  const attrs = attrsOf(owner)
  const filler = type.contentExpr.start(attrs).fillBefore(content, true)
  return type.create(attrs, filler?.append(content))
}
