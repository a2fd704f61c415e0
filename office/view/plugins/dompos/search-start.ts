import { domUnder } from '#office/model/dom/tree.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import { findChildContainer } from '../../core/pm-element/children.ts'
import { PmElement } from '../../core/pm-element/pm-element.ts'

/**
 * The element in which the place for a caret is looked for that was asked for by a point: of the node at the position, and of
 * its elements the one around or beside the hint, which is an element under the point.
 */
export function findSearchStart(
  { parent, parentOffset, self }: ResolvedPos,
  hint?: Element,
): Element | undefined {
  if (!parent.isTextblock) return hint ? findPart(self?.dom, hint) : (self?.dom ?? undefined)
  const textblock = parent.dom && new PmElement(parent.dom)
  if (!textblock) return undefined
  if (!hint) return textblock.elementInfoAtOffset(parentOffset, { bound: true })?.dom
  const segment = textblock.getContainingSegment(hint)
  const container = segment && findChildContainer(segment)
  return container && ((domUnder(hint, container) as Element | null) ?? undefined)
}

/** The part of the node's element that the hint lies in, or that stands beside it on the same page. */
function findPart(element: Element | null | undefined, hint: Element): Element | undefined {
  const pmHint = new PmElement(hint)
  if (pmHint.isNodeElement()) return hint
  if (!element) return undefined
  const pmElement = new PmElement(element)
  const around = pmHint.parentNode()
  const isBeside = (part: Element) => new PmElement(part).parentNode() === around
  return pmElement.getContainingSegment(hint) ?? pmElement.getAllSegments().find(isBeside)
}
