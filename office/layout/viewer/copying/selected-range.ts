import { isTextNode } from '#office/model/dom/node-kinds.ts'
import { pmElementAround } from '#office/view/core/pm-element/children.ts'
import { readSize } from '#office/view/core/pm-element/element-kinds.ts'
import { posFromDOM } from '#office/view/plugins/dompos/pos-from-dom.ts'
import { findCopy, findOriginal } from './originals.ts'

/** Positions of the document, the first one before the other. */
export interface SelectedRange {
  readonly from: number
  readonly to: number
}

/** The parts of the pages that hold the document's text, in its order. */
const textAreas = '.orli-o-doc-pm-page-content-container'

/**
 * What of the document is selected in the page. A selection may begin or end beside the text, in a margin
 * or in the controls around the pages: it then reaches to the text inside it. One within a header or a text
 * box means what the document has there.
 */
export function findSelectedRange(range: Range, content: Element): SelectedRange | undefined {
  const { startContainer, startOffset, endContainer, endOffset } = range
  const copy = findCopy(startContainer)
  if (copy?.contains(endContainer)) {
    return inOrder(
      posAt(findOriginal(startContainer), startOffset),
      posAt(findOriginal(endContainer), endOffset),
    )
  }
  const areas = [...content.querySelectorAll(textAreas)]
  const first = areas.find(area => range.comparePoint(area, area.childNodes.length) >= 0)
  const last = areas.findLast(area => range.comparePoint(area, 0) <= 0)
  if (!first || !last) return undefined
  return inOrder(
    first.contains(startContainer) ? posAt(startContainer, startOffset) : posAt(first, 0),
    last.contains(endContainer)
      ? posAt(endContainer, endOffset)
      : posAt(last, last.childNodes.length),
  )
}

function inOrder(from: number | undefined, to: number | undefined): SelectedRange | undefined {
  return from !== undefined && to !== undefined && from < to ? { from, to } : undefined
}

function posAt(node: Node | undefined, offset: number): number | undefined {
  if (!node) return undefined
  if (!isTextNode(node)) return posFromDOM(node, offset)?.pos
  const found = posFromDOM(node)
  // A text of the document has a position for each character; list markers and leaders have none.
  if (found?.inner_offset === undefined) return found?.pos
  const size = readSize(pmElementAround(node.parentElement)!) ?? 0
  return found.pos + Math.min(offset, size)
}
