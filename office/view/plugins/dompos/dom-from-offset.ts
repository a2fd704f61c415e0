import { domIndex, firstDescendant } from '#office/model/dom/tree.ts'
import { findChildContainer } from '../../core/pm-element/children.ts'
import { isLineElement, readOffset, readSize } from '../../core/pm-element/element-kinds.ts'
import { PmElementTextIterator } from '../../core/pm-element/pm-element-iterator.ts'
import { type DomPoint, lineElementBoundary } from '../../core/positions/caret-rects.ts'

/**
 * The place in the page of an offset in the element's node. Between two children it is the start of the
 * second one, with a bias below 0 the end of the first.
 */
export function domFromOffset(element: Element, offset: number, bias = 0): DomPoint {
  let at = element
  let rest = offset
  for (;;) {
    const { target, last } = findTarget(at, rest, bias)
    if (!target) return endOf(at, rest, last)
    const start = readOffset(target) ?? 0
    if (rest === start) {
      const lineStart = lineElementBoundary(target, -1)
      return lineStart ?? { node: target.parentNode!, offset: domIndex(target) }
    }
    const isNodeWithContent = !isLineElement(target) && findChildContainer(target) !== undefined
    rest -= start + (isNodeWithContent ? 1 : 0)
    at = target
  }
}

/** The child that the offset lies in, and else the last one. */
function findTarget(parent: Element, offset: number, bias: number) {
  // Within a line the texts on both sides of the offset show the caret at the same place.
  const takesEnd = bias < 0 && !isLineElement(parent)
  const children = new PmElementTextIterator(parent)
  let last: Element | undefined
  for (let child = children.next(); child; child = children.next()) {
    const end = (readOffset(child) ?? 0) + (readSize(child) ?? 0)
    if (end > offset || (takesEnd && end === offset)) return { target: child }
    last = child
  }
  return { last }
}

function endOf(parent: Element, offset: number, lastChild: Element | undefined): DomPoint {
  const container = lastChild?.parentElement ?? findChildContainer(parent)
  if (!container) return { node: firstDescendant(parent) ?? parent, offset }
  const lineEnd = container.lastElementChild && lineElementBoundary(container.lastElementChild, 1)
  return lineEnd ?? { node: container, offset: container.childNodes.length }
}
