import type { ContentMatch } from '#office/model/content/content-match.ts'
import { Fragment } from '#office/model/nodes/fragment.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import { matchAfter } from './place-content.ts'

export interface OpenContent {
  readonly content: Fragment
  /** how many nodes on its right edge may still go on */
  readonly openRight: number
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
export class RightFitter {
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
    // The first node repeats the one that `$from` is in.
    const first = count > 0 && openLeft > 0 ? 1 : 0
    return this.#matchAfterFrom(depth, content, first, matched)
  }

  /** What may follow these nodes where they stand behind `$from`; null when they can't. */
  #matchAfterFrom(depth: number, content: Fragment, first: number, end?: number) {
    return matchAfter(this.$from, depth)?.matchFragment(content, first, end) || null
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
        : this.#matchAfterFrom(depth, content, openLeft > 0 ? 1 : 0)
    const closed =
      openRight > 0 ? content.replaceChild(count - 1, this.#close(insideLast(given))) : content
    return parent.copy(closed.append(match?.fillBefore(Fragment.empty, true)))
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
