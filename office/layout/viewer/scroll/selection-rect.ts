/*
 * Finds where a selection is drawn, along one of two paths. Selections of objects are turned into
 * elements, whose rectangles are joined; others are measured as a caret at one position, which may
 * be made as high as its line. Both have `ensureDOMVisible` confirm the place before measuring it,
 * and give undefined where there is nothing to measure, so callers have to expect that.
 */
import type { BoundingBox } from '#office/drawing/math/bounding-box.ts'
import { boxUnion } from '#office/drawing/math/box-union.ts'
import { elementOf } from '#office/model/dom/tree.ts'
import type { MultiCellSelection } from '#office/model/selection/multi-cell-selection.ts'
import type { MultiNodeSelection } from '#office/model/selection/multi-node-selection.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { TableNode } from '#office/model/tables/table-node.ts'
import { lineClass } from '#office/view/core/pm-element/element-kinds.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import type { ScrollOptions } from './scroll-delta.ts'

/** Where the selection is on the screen; nothing for one that isn't drawn. */
export function getSelectionRect(
  view: EditorView,
  selection: MultiSelection,
  options: ScrollOptions,
): BoundingBox | undefined {
  const isObject = selection.isSpecial || selection.is('BreakGraph') || selection.is('InlineNode')
  // All of these select nodes.
  return isObject
    ? rectOfElements(view, findElements(view, selection as MultiNodeSelection))
    : rectOfCaret(view, selection, options)
}

/** The rectangle around all of these elements that are on the page. */
export function rectOfElements(
  view: EditorView,
  elements: readonly Element[],
): BoundingBox | undefined {
  const shown = elements.filter(element => view.ensureDOMVisible(element, true))
  // `reduce` has no initial value here and would throw on an empty list.
  if (shown.length === 0) return undefined
  return shown.map((element): BoundingBox => element.getBoundingClientRect()).reduce(boxUnion)
}

function findElements(view: EditorView, selection: MultiNodeSelection): readonly Element[] {
  // Of several cells the one at the head counts, so that the end being moved is what comes into
  // sight.
  if (selection.is('Cell')) return present(findHeadCell(selection))
  const node = selection.node()
  if (selection.is('BreakGraph')) {
    // These are looked up by id in the `floating` plugin rather than through the node; without an
    // id or the plugin there is no element.
    const id = node.getAttrValue<string>('id')
    const floating = view.getPlugin('floating')
    return present(id ? floating?.getFloatingDom(id) : null)
  }
  if (selection.is('InlineNode')) return present(node.dom && findInline(node.dom))
  // Nodes that aren't drawn drop out, and the rest still give a rectangle.
  return selection.toNodeArray().flatMap(({ dom }) => present(dom))
}

function present(element: Element | null | undefined): readonly Element[] {
  return element ? [element] : []
}

function findHeadCell(selection: MultiCellSelection): Element | null | undefined {
  const table = selection.$table.self as TableNode | null
  const { row, col } = selection.headIndex
  return table?.getDisplayCellNode(row, col)?.dom
}

/** The object itself, inside of the elements that its marks put around it. */
function findInline(element: Element): Element {
  let at = element
  // Goes down through first children until the attribute turns up. If it never does, the innermost
  // of them is the result.
  while (!at.hasAttribute('data-orli-inline') && at.firstElementChild) at = at.firstElementChild
  return at
}

function rectOfCaret(
  view: EditorView,
  selection: MultiSelection,
  { textRangeSide = 'head', fix_line_height }: ScrollOptions,
): BoundingBox | undefined {
  const dompos = view.getPlugin('dompos')
  if (!dompos) return undefined
  const text = selection.is('Text') ? selection : undefined
  const bias = text?.bias ?? 1
  // The side completes the name of the property, so "head" reads `$head`. Selections other than
  // text have no sides and use their start.
  const $pos = text ? text.selection()[`$${textRangeSide}`] : selection.$from()
  const point = dompos.DOMFromPos($pos.pos, false, { bias })
  // Comes before the caret is measured, since a place that can't be shown has no rectangle.
  if (!point || !view.ensureDOMVisible(point.node, true)) return undefined
  const { node, offset } = point
  const caret = dompos.cursorAtDOM(node, offset, { bias, useClientCoords: true })
  const line =
    fix_line_height && $pos.parent.isTextblock && elementOf(node)?.closest(`.${lineClass}`)
  if (!line) return caret
  const { top, bottom } = line.getBoundingClientRect()
  // Only the height is that of the line: a caret from 110 to 120 in a line from 100 to 130 gives
  // 100 to 130, with its own left and right.
  return { left: caret.left, top, right: caret.right, bottom }
}
