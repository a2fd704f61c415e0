import type { Node } from '#office/model/nodes/node.ts'
import { findChildContainer, firstPmChild, nextPmSibling } from './children.ts'
import { setContentHeight } from './content-height.ts'
import { ensureRecord, heightOf, peekRecord, type SidePair } from './element-record.ts'
import { updateRowHeight, updateTableHeight } from './table-height.ts'

interface Border {
  readonly left: number
  readonly right: number
  readonly top: number
  readonly bottom: number
}

const noPadding: SidePair = [0, 0]

// Borders of neighbouring cells fall together, and are drawn half inside and half outside of their rows: that is where the
// halves below come from.

/** Nothing for an element without a node, which keeps the padding that it has; `force` makes that 0. */
export function paddingWidthOf(element: Element, force = false): SidePair | undefined {
  const node = peekRecord(element)?.node
  if (!node) return force ? noPadding : undefined
  if (!node.is('Table')) {
    return [node.type.getLeftPaddingWidth(node), node.type.getRightPaddingWidth(node)]
  }
  let left = 0
  let right = 0
  const container = findChildContainer(element)
  for (let row = container && firstPmChild(container); row; row = nextPmSibling(row)) {
    const border = borderOf(peekRecord(row)?.node)
    left = Math.max(left, (border?.left ?? 0) / 2)
    right = Math.max(right, (border?.right ?? 0) / 2)
  }
  return [left, right]
}

/** As `paddingWidthOf`. */
export function paddingHeightOf(element: Element, force = false): SidePair | undefined {
  const node = peekRecord(element)?.node
  if (!node) return force ? noPadding : undefined
  const [top, bottom] = [
    node.type.getTopPaddingHeight(node),
    node.type.getBottomPaddingHeight(node),
  ]
  if (!isPaddedBySegment(node)) return [top, bottom]
  const [above, below] = clearanceOf(element)
  if (!node.is('Table')) return [top + above, bottom + below]
  const container = findChildContainer(element)
  // On further pages, the repeated heading rows stand there with their own border.
  const heading = peekRecord(element)?.data?.table_heading_height
  return [
    above + (heading ?? (borderAt(container?.firstElementChild)?.top ?? 0) / 2),
    below + (borderAt(container?.lastElementChild)?.bottom ?? 0) / 2,
  ]
}

/** Tables have the borders of the rows in each segment, cells a margin where a page cuts them. */
export function isPaddedBySegment(node: Node): boolean {
  return node.is('Table') || node.is('TableCell')
}

/**
 * px that keep a table in a cell clear of drawings, or the text of a cell from a page's end. What floats over a page
 * doesn't count as the table's.
 */
function clearanceOf(element: Element): SidePair {
  const { paddingTop, paddingBottom } = (element as HTMLElement).style
  const above = peekRecord(element)?.savedPaddingTop ?? paddingTop
  return [Number.parseFloat(above) || 0, Number.parseFloat(paddingBottom) || 0]
}

function borderAt(element: Element | null | undefined): Border | undefined {
  return element ? borderOf(peekRecord(element)?.node) : undefined
}

function borderOf(node: Node | undefined): Border | undefined {
  return node?.getState<Border>('border')
}

export function storePadding(
  element: Element,
  width: SidePair | undefined,
  height: SidePair | undefined,
): void {
  const record = ensureRecord(element)
  if (width) record.paddingWidth = width
  if (height) record.paddingHeight = height
}

export function updateContentSize(element: Element): void {
  const record = ensureRecord(element)
  const { node } = record
  if (!node) return
  record.contentWidth = node.getState<{ readonly width?: number }>('text_rect_info')?.width ?? 0
  if (node.isLeaf) setContentHeight(element, 0)
  else if (node.is('Table')) updateTableHeight(element)
  else if (node.is('TableRow')) updateRowHeight(element)
  else setContentHeight(element, Math.min(heightOfChildren(element), mostHeight(node)))
}

function mostHeight(node: Node): number {
  const most = node.is('TableCell') ? node.getAttrValue<number>('maxHeight') : undefined
  return most ?? Number.POSITIVE_INFINITY
}

function heightOfChildren(element: Element): number {
  let height = 0
  let child = findChildContainer(element)?.firstElementChild
  for (; child; child = child.nextElementSibling) height += heightOf(child)
  return height
}
