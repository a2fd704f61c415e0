import { isElementNode, isTextNode } from '#office/model/dom/node-kinds.ts'
import { rangeToMeasure } from '#office/model/dom/ranges.ts'
import { domIndex, elementOf } from '#office/model/dom/tree.ts'
import { findChildContainer } from '../pm-element/children.ts'
import { isLineElement } from '../pm-element/element-kinds.ts'

/** Client px. A caret has no width: its left and right are the same. */
export interface CaretRect {
  left: number
  readonly top: number
  right: number
  readonly bottom: number
  /** it already had no width before it was collapsed, as a character that isn't seen */
  zero_width?: boolean
}

export interface DomPoint {
  readonly node: Node
  readonly offset: number
}

// A side below 0 means the left edge, or the start; any other the right one, or the end.

/** The first or last place inside a line; nothing for elements that are none. */
export function lineElementBoundary(element: Element, side: number): DomPoint | undefined {
  const container = isLineElement(element) ? findChildContainer(element) : undefined
  if (!container) return undefined
  const first = container.firstElementChild
  const start = first ? domIndex(first) : 0
  return { node: container, offset: side < 0 ? start : container.childNodes.length }
}

/** px by which the sides of something without a width may differ */
const roundingError = 1e-6

/** Changes the rectangle itself. */
export function collapseRect(rect: CaretRect, side: number): CaretRect {
  if (Math.abs(rect.right - rect.left) < roundingError) rect.zero_width = true
  if (side < 0) rect.right = rect.left
  else rect.left = rect.right
  return rect
}

/** What breaks over lines has a rectangle on each. */
export function rangeRect(measured: Range | Element, side: number): CaretRect {
  const rects = measured.getClientRects()
  const found = rects[side < 0 ? 0 : rects.length - 1] ?? measured.getBoundingClientRect()
  const { left, top, right, bottom } = found
  return collapseRect({ left, top, right, bottom }, side)
}

export function textRangeRect(text: Text, side: number, from = 0, to = text.length): CaretRect {
  return rangeRect(rangeToMeasure(text, from, to), side)
}

/** A line is as wide as the page; what counts is its outermost child. */
export function nodeRect(node: Node, side: number): CaretRect | undefined {
  if (isTextNode(node)) return textRangeRect(node, side)
  if (!isElementNode(node)) return undefined
  const child = isLineElement(node) && (side < 0 ? node.firstChild : node.lastChild)
  return rangeRect(child && isElementNode(child) ? child : node, side)
}

/**
 * Where a caret stands that is at the point. A bias above 0 has it stick to what follows, else to what comes
 * before, unless that has no width.
 */
export function caretRectAt({ node, offset }: DomPoint, bias = 1): CaretRect {
  const sides = bias > 0 ? ([-1, 1] as const) : ([1, -1] as const)
  for (const side of sides) {
    const rect = neighbourRect(node, side < 0 ? offset : offset - 1, side)
    if (rect && !rect.zero_width) return rect
  }
  const { left, top, bottom } = elementOf(node)!.getBoundingClientRect()
  return { left, top, right: left, bottom }
}

/** Of the character or child at the index. */
function neighbourRect(node: Node, index: number, side: number): CaretRect | undefined {
  if (isTextNode(node)) {
    const isInside = index >= 0 && index < node.length
    return isInside ? textRangeRect(node, side, index, index + 1) : undefined
  }
  const child = node.childNodes[index]
  return child && nodeRect(child, side)
}
