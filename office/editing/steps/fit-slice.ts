import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { ContentMatch, TypeWithAttrs } from '#office/model/content/content-match.ts'
import { filterSet } from '#office/model/marks/mark-set.ts'
import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { Slice } from '#office/model/nodes/slice.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'

/** Content that is to follow `$from` inside its node at some depth. */
interface Placement {
  readonly depth: number
  readonly content: Fragment
  readonly openRight: number
}

interface OpenContent {
  readonly content: Fragment
  readonly openRight: number
}

/**
 * The slice as it can stand between two positions: its content is put at the depths that take it,
 * wrapped and completed where that helps, and everything that is cut open is closed or joined. Null when
 * the end can't be made to fit.
 */
export function fitSlice(doc: Node, from: number, to: number, slice = Slice.empty): Slice | null {
  const $from = doc.resolve(from)
  const $to = doc.resolve(to)
  const left = fillLeft($from, placeContent($from, slice), 0, false)
  const fitted = new RightFitter($from, $to).fit({
    ...left,
    parent: doc,
    depth: 0,
    openLeft: $from.depth,
  })
  if (!fitted) return null

  let content = fitted
  let openLeft = $from.depth
  let openRight = $to.depth
  while (openLeft > 0 && openRight > 0 && content.childCount === 1) {
    content = content.firstChild!.content
    openLeft--
    openRight--
  }
  return new Slice(content, openLeft, openRight)
}

/** What may follow the position inside its node at the depth. */
function matchAfter($from: ResolvedPos, depth: number): ContentMatch | null {
  return $from.node(depth).contentMatchAt($from.indexAfter(depth))
}

/** The first node of the slice's content, or further down on its left edge. */
function leftEdgeNode(slice: Slice, level: number): Node {
  let node = slice.firstChild!
  for (let i = 1; i < level; i++) node = node.firstChild!
  return node
}

/**
 * Puts the slice's content, from the deepest open node outwards, at the depths of `$from` that take it.
 * What fits nowhere goes one level up inside a copy of its own node, and from the top inside wrappers.
 *
 * Levels count the slice's open nodes, of which 0 is the slice itself. Those below 0 are the wrappers, from the inside
 * out.
 */
function placeContent($from: ResolvedPos, slice: Slice): readonly (Placement | undefined)[] {
  const placed: (Placement | undefined)[] = []
  const { openLeft } = slice
  let target = $from.depth
  let carried: Node | null = null
  let wrappers: readonly TypeWithAttrs[] = []

  for (let level = openLeft; level >= 0 || wrappers.length + level > 0; level--) {
    const added = contentOfLevel(slice, level)
    const content: Fragment = carried ? added.prepend(carried) : added
    if (content.size === 0 && level <= 0) break

    const place = findPlacement($from, placed, target, content)
    const isPlaced =
      place && !(level > 0 && fitsDeeperLater($from, slice, level, target, place.depth))
    if (isPlaced) {
      const { depth } = place
      if (place.content.size > 0) {
        const openRight = level > 0 ? 0 : slice.openRight - level
        placed[depth] = { depth, content: place.content, openRight }
      }
      if (level <= 0) break
      carried = null
      target = leftEdgeNode(slice, level).type === $from.node(depth).type ? depth - 1 : depth
      continue
    }

    if (level === 0) wrappers = findWrappers($from, content)
    const owner = level > 0 ? leftEdgeNode(slice, level) : wrappers.at(level - 1)
    if (!owner) break
    carried = content.size > 0 ? wrapContent(owner, content) : null
  }
  return placed
}

/** What the slice itself has on a level, without the node that is opened on the level below. */
function contentOfLevel(slice: Slice, level: number): Fragment {
  if (level < 0) return Fragment.empty
  const { content } = level > 0 ? leftEdgeNode(slice, level) : slice
  return level < slice.openLeft ? content.cutByIndex(1) : content
}

function findPlacement(
  $from: ResolvedPos,
  placed: readonly (Placement | undefined)[],
  target: number,
  content: Fragment,
): Omit<Placement, 'openRight'> | null {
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
 * The top node, then what makes the content fit into it; where nothing does, the same for the nodes around
 * the place, from the inside out. Loose text gets a paragraph between blocks this way.
 */
function findWrappers($from: ResolvedPos, content: Fragment): readonly TypeWithAttrs[] {
  const { type, attrs } = content.firstChild!
  const wrap = (node: Node, match: ContentMatch | null | undefined): readonly TypeWithAttrs[] => {
    const wrapping = match?.findWrapping(type, attrs) ?? []
    const inner = wrapping.at(-1)
    return inner?.type.contentExpr.matches(attrsOf(inner), content) ? [node, ...wrapping] : []
  }
  const top = $from.node(0)
  let wrappers = wrap(top, top.contentMatchAt($from.index(0)))
  for (let depth = $from.depth; wrappers.length === 0 && depth > 0; depth--) {
    wrappers = wrap($from.node(depth), matchAfter($from, depth))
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

/** The nodes around `$from` again, from the depth on, with what was placed in them. */
function fillLeft(
  $from: ResolvedPos,
  placed: readonly (Placement | undefined)[],
  depth: number,
  close: boolean,
): OpenContent {
  const here = placed[depth]
  let content = Fragment.empty
  let openRight = 0
  if ($from.depth > depth) {
    const inner = fillLeft($from, placed, depth + 1, close || here !== undefined)
    content = Fragment.from($from.node(depth + 1).copy(inner.content, undefined, null))
    openRight = inner.openRight + 1
  }
  if (here) {
    content = content.append(here.content)
    openRight = here.openRight
  }
  if (close) {
    content = content.append(matchAfter($from, depth)?.fillBefore(Fragment.empty, true))
    openRight = 0
  }
  return { content, openRight }
}

/** Content for a node at some depth, which is to be completed. */
interface UnfinishedContent extends OpenContent {
  /** the node that it stands in */
  readonly parent: Node
  readonly depth: number
  /** how many levels on its left edge repeat nodes around `$from`; below 0 the parent is new, too */
  readonly openLeft: number
}

/** The same for its last node, which is open. */
function insideLast({ content, depth, openLeft, openRight }: UnfinishedContent): UnfinishedContent {
  const last = content.lastChild!
  return {
    content: last.content,
    parent: last,
    depth: depth + 1,
    openLeft: content.childCount === 1 ? openLeft - 1 : -1,
    openRight: openRight - 1,
  }
}

/** Completes content so that what follows `$to` can go on behind it. */
class RightFitter {
  readonly $from: ResolvedPos
  readonly $to: ResolvedPos

  constructor($from: ResolvedPos, $to: ResolvedPos) {
    this.$from = $from
    this.$to = $to
  }

  /** The content with all that has to follow; null when it can't be completed. */
  fit(given: UnfinishedContent): Fragment | null {
    const match = this.#matchBeforeLast(given)
    return this.#joinLast(given, match) ?? this.#closeLast(given, match)
  }

  /** What may follow the content, or, where its last node is open, that node's siblings before it. */
  #matchBeforeLast(given: UnfinishedContent): ContentMatch | null {
    const { content, parent, depth, openLeft, openRight } = given
    const { $from } = this
    const count = content.childCount
    const isOpen = openRight > 0 && count > 0
    const matched = isOpen ? count - 1 : count
    if (openLeft < 0) return parent.contentMatchAt(matched)
    if (count === 1 && isOpen && openLeft > 0) {
      return $from.node(depth).contentMatchAt($from.index(depth))
    }
    const first = count > 0 && openLeft > 0 ? 1 : 0
    return matchAfter($from, depth)?.matchFragment(content, first, matched) || null
  }

  /** Has the last node go on with what follows `$to` in its own node; null when it is closed or can't. */
  #joinLast(given: UnfinishedContent, match: ContentMatch | null): Fragment | null {
    const { content, depth, openLeft, openRight } = given
    const { $to } = this
    const last = openRight > 0 ? content.lastChild : null
    if (!last || depth >= $to.depth) return null
    const after = $to.node(depth).content.cutByIndex($to.indexAfter(depth)).prepend(last)
    const filler = match?.fillBefore(after, true)
    const count = content.childCount
    if (!filler || (filler.size > 0 && openLeft > 0 && count === 1)) return null
    const inner = this.fit(insideLast(given))
    return inner && content.cutByIndex(0, count - 1).append(filler, last.copy(inner))
  }

  /** Closes the last node, and begins new ones for what follows `$to`. */
  #closeLast(given: UnfinishedContent, matchBefore: ContentMatch | null): Fragment | null {
    const { content, parent, depth, openLeft, openRight } = given
    const { $from, $to } = this
    const count = content.childCount
    const last = openRight > 0 ? content.lastChild : null
    let match = matchBefore
    if (last) {
      const repeated = count === 1 && openLeft > 0 ? $from.node(depth + 1) : last
      match = match?.matchNode(repeated) ?? null
    }
    const toNode = $to.node(depth)
    const toIndex = $to.index(depth)
    if (toIndex === toNode.childCount && !toNode.type.compatibleContent(parent.type)) return null
    const rest = match?.fillBefore(toNode.content, true, toIndex)
    if (!rest) return null

    const closed = last ? content.replaceChild(count - 1, this.#close(insideLast(given))) : content
    const completed = closed.append(rest)
    return $to.depth > depth ? completed.append(this.#reopenTo(depth + 1)) : completed
  }

  /** The content's node, completed like those that are open at its end. */
  #close(given: UnfinishedContent): Node {
    const { content, parent, depth, openLeft, openRight } = given
    const count = content.childCount
    const match =
      openLeft < 0
        ? parent.contentMatchAt(count)
        : matchAfter(this.$from, depth)?.matchFragment(content, openLeft > 0 ? 1 : 0)
    const closed =
      openRight > 0 ? content.replaceChild(count - 1, this.#close(insideLast(given))) : content
    return parent.copy(closed.append((match || null)?.fillBefore(Fragment.empty, true)))
  }

  /** The start of a new node for what follows `$to` inside its node at the depth. */
  #reopenTo(depth: number): Node {
    const { $to } = this
    const node = $to.node(depth)
    const start = node.type.contentExpr.start(node.attrs)
    const filler = Fragment.from(start.fillBefore(node.content, true, $to.index(depth)))
    const content = $to.depth > depth ? filler.append(this.#reopenTo(depth + 1)) : filler
    return node.copy(content, null, undefined, { filter_copyable: true })
  }
}
