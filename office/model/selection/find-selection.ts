import { mixinMembers } from '../mixins/mixin.ts'
import type { Node } from '../nodes/node.ts'
import type { ResolvedPos } from '../positions/resolved-pos.ts'
import { isTableNode } from '../tables/table-node.ts'
import { signOf } from '../values/numbers.ts'
import { NodeSelection } from './node-selection.ts'
import {
  type SearchOptions,
  type SearchOptionsLike,
  SelectionRange,
  type SelectionSearch,
} from './selection-range.ts'
import type { SingleSelection } from './single-selection.ts'
import { TextSelection } from './text-selection.ts'

type Direction = 1 | -1

interface Search extends SearchOptions {
  readonly document: Node
  readonly direction: Direction
  /** merged cells in which nothing was found. They aren't searched again for each cell that they hide. */
  readonly exhausted: Set<Node>
}

/** Where in a node's content the search goes on. */
interface StartPlace {
  /** of the node's content */
  readonly contentStart: number
  readonly index: number
  /** before the child at the index */
  readonly pos: number
}

/**
 * The first place for a selection in the node: forward from the child at the index, or backward from the one before it.
 * `contentStart` and `pos` are where the node's content and that child start in the document.
 */
export function findSelectionIn(
  document: Node,
  node: Node,
  contentStart: number,
  index: number,
  pos: number,
  direction: number,
  options?: SearchOptionsLike,
): SingleSelection | undefined {
  const search = startSearch(document, direction, options)
  return searchNode(search, node, { contentStart, index, pos })
}

function startSearch(document: Node, direction: number, options?: SearchOptionsLike): Search {
  const given = typeof options === 'object' ? options : { text_only: options }
  return { ...given, document, direction: signOf(direction), exhausted: new Set() }
}

function searchNode(search: Search, node: Node, place: StartPlace): SingleSelection | undefined {
  const { document, direction } = search
  if (node.isTextblock) return new TextSelection(document.resolve(place.pos))

  const isForward = direction > 0
  let { pos } = place
  for (
    let index = isForward ? place.index : place.index - 1;
    index >= 0 && index < node.childCount;
    index += direction
  ) {
    const child = node.child(index)
    const start = isForward ? pos : pos - child.nodeSize
    const found = searchChild(search, child, start, index, place.contentStart)
    if (found) return found
    pos = isForward ? pos + child.nodeSize : start
  }
  return undefined
}

function searchChild(
  search: Search,
  child: Node,
  start: number,
  index: number,
  parentStart: number,
): SingleSelection | undefined {
  if (child.isLeaf) {
    const isFound = !search.text_only && child.type.selectable
    return isFound ? new NodeSelection(search.document.resolve(start)) : undefined
  }
  if (isHiddenCell(child)) {
    const isSkipped = search.hidden_cell === 'skip'
    return isSkipped ? undefined : searchCoveringCell(search, parentStart, index)
  }
  // It holds the document's styles, which aren't part of the text.
  return child.is('StyleEditor') ? undefined : searchInside(search, child, start)
}

function searchInside(search: Search, node: Node, start: number): SingleSelection | undefined {
  const contentStart = start + 1
  if (search.direction > 0) {
    return searchNode(search, node, { contentStart, index: 0, pos: contentStart })
  }
  const pos = contentStart + node.getContentSize()
  return searchNode(search, node, { contentStart, index: node.childCount, pos })
}

function isHiddenCell(node: Node): boolean {
  return node.is('TableCell') && node.getState('display') === false
}

/**
 * Backward, the cell that hides this one comes next. Forward it was met before, and is entered again only from the side:
 * where it reaches down from a row above, and this row has other cells, too.
 */
function searchCoveringCell(
  search: Search,
  rowStart: number,
  column: number,
): SingleSelection | undefined {
  const $row = search.document.resolve(rowStart)
  const tableDepth = $row.depth - 1
  const table = $row.node(tableDepth)
  const row = $row.index(tableDepth)
  const cell = isTableNode(table) ? table.getDisplayCellData(row, column) : null
  if (!cell || search.exhausted.has(cell.node)) return undefined

  const isNext =
    search.direction < 0 || (cell.row !== row && cell.col_span !== $row.parent.childCount)
  if (!isNext) return undefined
  const found = searchInside(search, cell.node, $row.start(tableDepth) + cell.offset)
  if (!found) search.exhausted.add(cell.node)
  return found
}

function findFrom(
  $pos: ResolvedPos,
  direction = 1,
  options?: SearchOptionsLike,
): SingleSelection | undefined {
  if ($pos.parent.isTextblock) return new TextSelection($pos)
  const search = startSearch($pos.root, direction, options)
  const isForward = search.direction > 0

  const next = isForward ? $pos.self : $pos.nodeBefore
  if ($pos.atNodeBoundary && next && !next.type.canSelectionLeave) {
    return searchInside(search, next, isForward ? $pos.pos : $pos.pos - next.nodeSize)
  }

  for (let depth = $pos.depth; depth >= 0; depth--) {
    const found = searchNode(search, $pos.node(depth), placeAt($pos, depth, isForward))
    if (found) return found
    if (!$pos.node(depth).type.canSelectionLeave) return undefined
  }
  return undefined
}

/** In an outer node the search goes on beyond the child that it comes from. */
function placeAt($pos: ResolvedPos, depth: number, isForward: boolean): StartPlace {
  const contentStart = $pos.start(depth)
  const index = $pos.index(depth)
  if (depth === $pos.depth) return { contentStart, index, pos: $pos.pos }
  return isForward
    ? { contentStart, index: index + 1, pos: $pos.after(depth + 1) }
    : { contentStart, index, pos: $pos.before(depth + 1) }
}

function findNear(
  $pos: ResolvedPos,
  direction = 1,
  options?: SearchOptionsLike,
  noBoundary = false,
): SingleSelection {
  const opposite = direction < 0 ? 1 : -1
  const found =
    findFrom($pos, direction, options) ??
    findFrom($pos, opposite, options) ??
    (noBoundary ? undefined : findAtBoundary($pos.root, direction, options))
  if (found) return found
  throw new RangeError(`Searching for selection in invalid document ${$pos.root}`)
}

function findAtStart(document: Node, options?: SearchOptionsLike): SingleSelection | undefined {
  return findSelectionIn(document, document, 0, 0, 0, 1, options)
}

function findAtEnd(document: Node, options?: SearchOptionsLike): SingleSelection | undefined {
  const { childCount } = document
  return findSelectionIn(document, document, 0, childCount, document.getContentSize(), -1, options)
}

function findAtBoundary(
  document: Node,
  direction: number,
  options?: SearchOptionsLike,
): SingleSelection | undefined {
  return direction < 0 ? findAtEnd(document, options) : findAtStart(document, options)
}

function findRange($from: ResolvedPos, $to = $from): TextSelection {
  const $start = findNear($from, 1, true).$from
  if ($to.pos === $from.pos) return new TextSelection($start)
  const $end = findNear($to, -1, true).$to
  return new TextSelection($start, $end.pos < $start.pos ? $start : $end)
}

// The cast stands in for a proof: with `text_only` these find text selections alone, as `SelectionSearch` promises.
mixinMembers(SelectionRange, {
  findFrom,
  findNear,
  findRange,
  findAtStart,
  findAtEnd,
  findAtBoundary,
} as Omit<SelectionSearch, 'findInitial'>)
