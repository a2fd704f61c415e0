import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import { listIdOf, listLevelOf } from '#office/model/schema/list-block-type.ts'
import { isListParagraph } from '../list-paragraph.ts'

/** A list paragraph at the place that content is put into. */
export interface ListContext {
  /** 0: the place is inside the paragraph; 1: beside it */
  readonly type: 0 | 1
  readonly listId: string
  readonly listLevel: number
  readonly listMarks: unknown
}

/** Looks at the paragraph around the position, then at the one before (−1) or after it (1). */
export function getListContext($pos: ResolvedPos, direction: -1 | 1): ListContext | null {
  const { parent } = $pos
  if (isListParagraph(parent)) return contextOf(parent, 0)
  const neighbour = neighbourOf($pos, direction)
  return neighbour && isListParagraph(neighbour) ? contextOf(neighbour, 1) : null
}

function contextOf(paragraph: Node, type: 0 | 1): ListContext {
  return {
    type,
    listId: listIdOf(paragraph)!,
    listLevel: listLevelOf(paragraph),
    listMarks: paragraph.getAttrValue('listMarks', true),
  }
}

function neighbourOf($pos: ResolvedPos, direction: -1 | 1): Node | null | undefined {
  const { parent, depth } = $pos
  if (!parent.isTextblock) return direction < 0 ? $pos.nodeBefore : $pos.nodeAfter
  const isAtEdge = direction < 0 ? $pos.atStart : $pos.atEnd
  if (!isAtEdge || depth === 0) return null
  return $pos.node(depth - 1).getContent()[$pos.index(depth - 1) + direction]
}
