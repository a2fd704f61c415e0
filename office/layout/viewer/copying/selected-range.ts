import { isTextNode } from '#office/model/dom/node-kinds.ts'
import { posFromDOM } from '#office/view/plugins/dompos/pos-from-dom.ts'
import { findClone, findOriginal } from './originals.ts'

/** Positions of the document, the first one before the other. */
export interface SelectedRange {
  readonly from: number
  readonly to: number
}

/** The elements that show one run of text, in its order. */
export type TextFlow = readonly Element[]

/**
 * What of each text is selected in the page. A selection may begin or end beside a text, in a margin or in
 * the controls around the pages: it then reaches to the text inside it. One within a header or another copy
 * means what the document has there.
 */
export function findSelectedRanges(range: Range, flows: readonly TextFlow[]): SelectedRange[] {
  const { startContainer, startOffset, endContainer, endOffset } = range
  const isInClone = findClone(startContainer)?.contains(endContainer)
  const ranges = isInClone
    ? [
        inOrder(
          posAt(findOriginal(startContainer), startOffset),
          posAt(findOriginal(endContainer), endOffset, true),
        ),
      ]
    : flows.map(flow => findSelectedRange(range, flow))
  return ranges.filter(selected => selected !== undefined)
}

function findSelectedRange(range: Range, flow: TextFlow): SelectedRange | undefined {
  const { startContainer, startOffset, endContainer, endOffset } = range
  const first = flow.find(area => range.comparePoint(area, area.childNodes.length) >= 0)
  const last = flow.findLast(area => range.comparePoint(area, 0) <= 0)
  if (!first || !last) return undefined
  return inOrder(
    first.contains(startContainer) ? posAt(startContainer, startOffset) : posAt(first, 0),
    last.contains(endContainer)
      ? posAt(endContainer, endOffset, true)
      : posAt(last, last.childNodes.length),
  )
}

function inOrder(from: number | undefined, to: number | undefined): SelectedRange | undefined {
  return from !== undefined && to !== undefined && from < to ? { from, to } : undefined
}

function posAt(node: Node | undefined, offset: number, isEnd = false): number | undefined {
  if (!node) return undefined
  // Equations are copied as a whole: a selection that ends within one ends behind it.
  const isDrawn = isTextNode(node) && node.parentElement?.closest('.orli-o-doc-pm-equation')
  if (!isDrawn) return posFromDOM(node, offset)?.pos
  const before = posFromDOM(node)?.pos
  return before === undefined ? undefined : before + (isEnd && offset > 0 ? 1 : 0)
}
