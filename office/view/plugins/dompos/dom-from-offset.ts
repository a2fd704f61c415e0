import { domIndex, firstDescendant } from '#office/model/dom/tree.ts'
import { findChildContainer } from '../../core/pm-element/children.ts'
import { isLineElement, readOffset } from '../../core/pm-element/element-kinds.ts'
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
    // Within a line the texts on both sides of the offset show the caret at the same place.
    const side = isLineElement(at) ? 1 : bias
    const target = new PmElementTextIterator(at).nextToOffset(rest, side)
    if (!target) return endOf(at, rest)
    const start = readOffset(target) ?? 0
    if (rest === start) {
      const lineStart = lineElementBoundary(target, -1)
      return lineStart ?? { node: target.parentNode!, offset: domIndex(target) }
    }
    // The opening of a node with content takes up a position of its own. Lines have none: they stand for no node.
    const isNodeWithContent = !isLineElement(target) && findChildContainer(target) !== undefined
    rest -= start + (isNodeWithContent ? 1 : 0)
    at = target
  }
}

function endOf(parent: Element, offset: number): DomPoint {
  const lastChild = new PmElementTextIterator(parent).end()
  const container = lastChild?.parentElement ?? findChildContainer(parent)
  if (!container) return { node: firstDescendant(parent) ?? parent, offset }
  const lineEnd = container.lastElementChild && lineElementBoundary(container.lastElementChild, 1)
  return lineEnd ?? { node: container, offset: container.childNodes.length }
}
