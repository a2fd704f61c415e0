import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import { MultiCellSelection } from '#office/model/selection/multi-cell-selection.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import { NodeSelection } from '#office/model/selection/node-selection.ts'
import { SelectionRange } from '#office/model/selection/selection-range.ts'
import { TextSelection } from '#office/model/selection/text-selection.ts'
import { readWatermark } from '#office/schema/containers/document-settings.ts'

// What the targets of highlights stand for. Nothing for what the document doesn't hold.

/** The first drawing or chart with the id. */
export function findDrawing(root: Node, id: unknown): MultiSelection | undefined {
  if (typeof id !== 'string' || !id) return undefined
  let found: number | undefined
  root.descendants((node, pos) => {
    if (drawingIdOf(node) !== id) return undefined
    found = pos
    return true
  })
  if (found === undefined) return undefined
  // What can't be selected isn't marked: without `noFallback`, the text near it would be.
  const noFallback = true
  return NodeSelection.create(root, found, null, noFallback)?.toMultiSelection()
}

function drawingIdOf(node: Node): unknown {
  if (node.is('Drawing')) return node.getAttrValue('id')
  return node.is('Chart') ? node.getAttrValue('orlichart') : undefined
}

/** The index of the first page with the document's watermark. */
export function findWatermarkedPage(root: Node): number {
  return readWatermark(root.queryChildNode('Settings'))?.config.skipsFirst ? 1 : 0
}

/** The paragraph, table, row or cell to which the child indexes lead from the body. */
export function findInEditArea(root: Node, path: unknown): MultiSelection | undefined {
  const $area = root.queryChildResolvedPos('EditArea')
  if (!$area?.self || $area.self.isEmpty) return undefined
  const $pos = followPath($area, Array.isArray(path) ? path : [])
  return selectBlock($pos) ?? selectNearText($pos)
}

/** The path may be of another version of the document: it leads to the nearest child that there is. */
function followPath($start: ResolvedPos, path: readonly unknown[]): ResolvedPos {
  let $pos = $start
  for (const index of path) {
    const node = $pos.self
    if (!node || node.isTextblock || node.isEmpty) break
    const wanted = Math.trunc(Number(index)) || 0
    $pos = $pos.extendIndex(Math.min(Math.max(wanted, 0), node.childCount - 1))
  }
  return $pos
}

function selectBlock($pos: ResolvedPos): MultiSelection | undefined {
  const node = $pos.self
  if (!node) return undefined
  if (node.isTextblock) {
    const $end = $pos.extend(node.getContentSize())
    return TextSelection.createResolved($pos.extend(0), $end, true)?.toMultiSelection()
  }
  if (!node.is('Table') && !node.is('TableRow') && !node.is('TableCell')) return undefined
  return selectCells($pos)
}

/** Of a table, a row or a cell. Selected backwards, so that the head, which is scrolled to, is the first cell. */
export function selectCells($part: ResolvedPos): MultiSelection | undefined {
  return MultiCellSelection.createAdapted([$part], true, { dir_col: -1, dir_row: -1 })
}

function selectNearText($pos: ResolvedPos): MultiSelection | undefined {
  const textOnly = { text_only: true }
  const found =
    SelectionRange.findFrom($pos, 1, textOnly) ?? SelectionRange.findFrom($pos, -1, textOnly)
  return found?.toMultiSelection()
}

/** The place at which the first text of a comment begins. */
export function findCommentStart(
  root: Node,
  ranges: readonly number[] | undefined,
): MultiSelection | undefined {
  const start = ranges?.[0]
  if (start === undefined) return undefined
  const $start = root.resolve(start)
  const found = SelectionRange.findFrom($start, 1) ?? SelectionRange.findFrom($start, -1)
  return found?.toMultiSelection()
}
