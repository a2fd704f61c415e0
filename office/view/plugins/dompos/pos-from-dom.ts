import { isElementNode, isTextNode } from '#office/model/dom/node-kinds.ts'
import { domIndex, domUnder } from '#office/model/dom/tree.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { PageType } from '#office/schema/containers/page.ts'
import { findChildContainer, pmElementAround, pmParent } from '../../core/pm-element/children.ts'
import {
  isContentElement,
  isLineElement,
  isNodeElement,
  isOffsetElement,
  isTextElement,
  readOffset,
  readSize,
} from '../../core/pm-element/element-kinds.ts'
import { PmElement } from '../../core/pm-element/pm-element.ts'
import { PmElementTextIterator } from '../../core/pm-element/pm-element-iterator.ts'
import { firstSegment } from '../../core/pm-element/segments.ts'
import type { DomPoint } from '../../core/positions/caret-rects.ts'

/** What of the document a place in the page stands for. */
export interface PosResult {
  readonly pos: number
  /** of a place in a text's element: how far `pos` is from the text's start */
  readonly inner_offset?: number
  /** the place is a whole node's element */
  readonly exact: boolean
  readonly dom: Node | null
  readonly $pos?: ResolvedPos
}

type FoundPos = Pick<PosResult, 'pos' | 'inner_offset' | 'exact'>

/** Before the element's node; −1 for the root, not a number for what the document doesn't hold. */
export function posBeforeFromDOM(element: Element): number {
  let pos: number | undefined
  let at = pmElementAround(element)
  while (at && !isContentElement(at)) {
    if (isOffsetElement(at)) {
      if (!isTextElement(at)) at = firstSegment(at)
      const opening = pos === undefined || isLineElement(at) ? 0 : 1
      pos = (pos ?? 0) + (readOffset(at) ?? 0) + opening
    }
    at = pmParent(at)
  }
  return at ? (pos ?? -1) : Number.NaN
}

/** Without an offset the node itself is meant, else the child there, or the place between two letters of a text. */
export function posFromDOM(node: Node, offset?: number): PosResult | undefined {
  const isWhole = offset === undefined
  if (!isWhole && isTextNode(node)) return posInText(node, offset)
  const point = isWhole ? pointBefore(node) : { node, offset }
  if (!point || !isElementNode(point.node)) return undefined
  const layout = pmElementAround(point.node)
  const before = layout ? posBeforeFromDOM(layout) : Number.NaN
  if (!layout || Number.isNaN(before)) return undefined

  const container = findChildContainer(layout)
  const isInside = container?.contains(point.node) ?? false
  const found =
    container && isInside && !standsForNoNode(layout)
      ? findInside(layout, container, point, before, isWhole)
      : findBeside(layout, point, before, { isWhole, isInside })
  return { ...found, dom: isWhole ? node : (point.node.childNodes[point.offset] ?? null) }
}

/** A text of the document has a position for each character; list markers and leaders have none. */
function posInText(text: Text, offset: number): PosResult | undefined {
  const found = posFromDOM(text)
  if (found?.inner_offset === undefined) return found
  const size = readSize(pmElementAround(text.parentElement!)!) ?? 0
  const inner = Math.min(offset, size)
  return {
    ...found,
    pos: found.pos + inner,
    inner_offset: found.inner_offset + inner,
    exact: false,
  }
}

function pointBefore(node: Node) {
  const first = isElementNode(node) && !isTextElement(node) ? firstSegment(node) : node
  return first.parentNode ? { node: first.parentNode, offset: domIndex(first) } : undefined
}

/** For a place outside of where the node has its children, or in the element of a text. */
function findBeside(
  layout: Element,
  { node, offset }: DomPoint,
  before: number,
  { isWhole, isInside }: { readonly isWhole: boolean; readonly isInside: boolean },
): FoundPos {
  if (!isTextElement(layout)) {
    return { pos: before, exact: !isInside && isNodeElement(layout) }
  }
  const inner_offset = node.childNodes[offset] ? 0 : (readSize(layout) ?? 0)
  return { pos: before + inner_offset, inner_offset, exact: isWhole }
}

function findInside(
  layout: Element,
  container: Element,
  { node, offset }: DomPoint,
  before: number,
  isWhole: boolean,
): FoundPos {
  const child =
    node === container ? (container.childNodes[offset] ?? null) : domUnder(node, container)
  const target = findChildFrom(layout, child)
  const start = before + (isLineElement(layout) ? 0 : 1)
  return {
    pos: start + (target ? (readOffset(target) ?? 0) : contentSizeOf(layout)),
    exact: isWhole && target !== undefined && target === child && !isLineElement(target),
  }
}

/** The first child of the node at or after the place; whatever is on later pages comes after it. */
function findChildFrom(segment: Element, place: Node | null): Element | undefined {
  const children = new PmElementTextIterator(segment, true)
  for (let child = children.next(); child; child = children.next()) {
    if (child === place || !segment.contains(child)) return child
    if (place && place.compareDocumentPosition(child) & Node.DOCUMENT_POSITION_FOLLOWING) {
      return child
    }
  }
  return undefined
}

function contentSizeOf(layout: Element): number {
  if (isContentElement(layout)) {
    const last = new PmElement(layout).lastChild()
    return last ? (readOffset(last) ?? 0) + (readSize(last) ?? 0) : 0
  }
  if (isLineElement(layout)) return readSize(layout) ?? 0
  // A page has no size of its own: its content is the body's.
  const node = isOffsetElement(layout) ? layout : pmParent(layout)
  // Without the positions of its opening and its end
  return node ? (readSize(node) ?? 0) - 2 : 0
}

/** Pages and lines: only their types have this flag. */
function standsForNoNode(element: Element): boolean {
  const type = new PmElement(element).getNodeType() as
    | Partial<Pick<PageType, 'isPseudoType'>>
    | undefined
  return type?.isPseudoType === true
}
