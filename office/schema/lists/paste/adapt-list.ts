import { own } from '#common/own.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { listIdOf, listLevelOf } from '#office/model/schema/list-block-type.ts'
import { storedListMap } from '../list-container.ts'
import type { ListContext } from './list-context.ts'

interface FoundParagraph {
  readonly pos: number
  /** empty outside lists */
  readonly listId: string
}

/**
 * Joins the first and the last of the parsed paragraphs, with the lists that they are in, to the lists at
 * the place that the content is put into.
 */
export function adaptList(
  node: Node,
  sliceFrom: number,
  before: ListContext | null,
  after: ListContext | null,
): Node {
  if (!before && !after) return node
  const paragraphs = findParagraphs(node, sliceFrom)
  const first = paragraphs[0]
  const last = paragraphs.at(-1)
  if (!first || !last) return node

  const adapted = before ? adaptListContext(node, first.pos, before, true) : node
  if (!after) return adapted
  // Where the last paragraph has joined the list before the place, it stays there.
  const isLastUnchanged =
    adapted === node || (first !== last && listIdAt(adapted, last.pos) === last.listId)
  return isLastUnchanged ? adaptListContext(adapted, last.pos, after, false) : adapted
}

function findParagraphs(node: Node, from: number): FoundParagraph[] {
  const found: FoundParagraph[] = []
  node.descendants(
    (child, pos) => {
      if (pos >= from && child.is('ListBlock')) found.push({ pos, listId: listIdOf(child) ?? '' })
    },
    { skipInlineContent: true },
  )
  return found
}

function listIdAt(node: Node, pos: number): string | null {
  const { self } = node.resolve(pos)
  return self && listIdOf(self)
}

function adaptListContext(node: Node, pos: number, context: ListContext, isForward: boolean): Node {
  const listId = listIdAt(node, pos)
  if (listId !== null) return overrideListId(node, listId, context)
  // Plain paragraphs become items only where they are put into the text of an item, not beside it.
  return context.type === 0 ? applyContinuousList(node, pos, context, isForward) : node
}

/** The parsed list goes on with the other one, its topmost level at that of the paragraph there. */
function overrideListId(node: Node, listId: string, context: ListContext): Node {
  let top = Number.POSITIVE_INFINITY
  node.descendants(child => {
    if (listIdOf(child) === listId) top = Math.min(top, listLevelOf(child))
  })
  return node.mapDescendants(child => {
    if (listIdOf(child) === listId) {
      const listLevel = context.listLevel + listLevelOf(child) - top
      return child.duplicateWithAttrs({ ...noIndents, listId: context.listId, listLevel })
    }
    const listMap = storedListMap(child)
    if (!listMap || own(listMap, listId) === undefined) return child
    const { [listId]: _joined, ...rest } = listMap
    return child.duplicateWithAttrs({ listMap: rest })
  })
}

/** Plain paragraphs, from this one on as far as nothing else stands between, become items too. */
function applyContinuousList(
  node: Node,
  pos: number,
  { listId, listLevel, listMarks }: ListContext,
  isForward: boolean,
): Node {
  const $pos = node.resolve(pos)
  const siblings = $pos.parent.getContent()
  const step = isForward ? 1 : -1
  const run = new Set<number>()
  let at = pos
  for (let i = $pos.index(); siblings[i]?.is('ListBlock'); i += step) {
    run.add(at)
    at += isForward ? siblings[i]!.nodeSize : -(siblings[i - 1]?.nodeSize ?? 0)
  }
  const attrs = { ...noIndents, listId, listLevel, listMarks }
  return node.mapDescendants((child, childPos) =>
    run.has(childPos) && child.is('ListBlock') ? child.duplicateWithAttrs(attrs) : child,
  )
}

const noIndents = { indentFirst: null, indentLeft: null }
