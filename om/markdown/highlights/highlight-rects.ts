import { offsetAttribute } from '../rendering/offset-segment.ts'
import { firstFromBehind } from '../rendering/source-place.ts'
import type { HighlightSpan } from './locate-highlights.ts'

/** px, relative to an origin */
export interface HighlightRect {
  readonly top: number
  readonly left: number
  readonly width: number
  readonly height: number
}

/** px of width for a place that has none, such as an empty line */
const narrowestRect = 6

/**
 * The rectangles that cover the highlights, relative to the sheet's top left corner. What a closed
 * `<details>` hides has none.
 */
export function highlightRects(
  sheet: HTMLElement,
  spans: readonly HighlightSpan[],
): HighlightRect[] {
  const origin = sheet.getBoundingClientRect()
  // One for them all: browsers keep every range true to the page, and thousands slow its changes down.
  const range = document.createRange()
  return highlightedNodes(sheet, spans).flatMap(node => {
    range.selectNode(node)
    return clippedClientRects(range, origin, closedDetailsAround(node)?.getBoundingClientRect())
  })
}

/** Opens each `<details>` that hides something highlighted. */
export function openDetailsAround(sheet: HTMLElement, spans: readonly HighlightSpan[]): void {
  for (const node of highlightedNodes(sheet, spans)) {
    for (let details = closedDetailsAround(node); details; details = closedDetailsAround(node)) {
      details.setAttribute('open', '')
    }
  }
}

/** The range's rectangles relative to `origin`, a point of the screen, as far as they lie within `clip`. */
export function clippedClientRects(
  range: Range,
  origin: { readonly x: number; readonly y: number },
  clip?: DOMRect,
): HighlightRect[] {
  return Array.from(range.getClientRects(), rect => {
    const top = Math.max(rect.top, clip?.top ?? rect.top)
    const left = Math.max(rect.left, clip?.left ?? rect.left)
    const bottom = Math.min(rect.bottom, clip?.bottom ?? rect.bottom)
    const right = Math.min(rect.right, clip?.right ?? rect.right)
    return {
      top: top - origin.y,
      left: left - origin.x,
      width: Math.max(0, right - left) || narrowestRect,
      height: Math.max(0, bottom - top),
    }
  }).filter(({ height }) => height > 0)
}

function highlightedNodes(sheet: HTMLElement, spans: readonly HighlightSpan[]): Node[] {
  // One for them all here, too.
  const range = document.createRange()
  return spans.flatMap(span => (moveTo(span, range, sheet) ? contentNodes(range) : []))
}

/** Has the range cover the span. False where the sheet doesn't have it. */
function moveTo({ start, end }: HighlightSpan, range: Range, sheet: HTMLElement): boolean {
  const first = sheet.querySelector(`[${offsetAttribute}="${start}"]`)
  const last = sheet.querySelector(`[${offsetAttribute}="${end}"]`)
  if (!first || !last) return false
  range.setStartBefore(first)
  const behind = firstFromBehind(last)
  if (behind) range.setEndBefore(behind)
  else range.setEndAfter(last)
  return true
}

/** The texts and images in the range, in order. */
function contentNodes(range: Range): Node[] {
  const first = range.startContainer.childNodes[range.startOffset]!
  const walker = document.createTreeWalker(
    range.commonAncestorContainer,
    NodeFilter.SHOW_TEXT | NodeFilter.SHOW_ELEMENT,
  )
  walker.currentNode = first
  const nodes: Node[] = []
  for (
    let node: Node | null = first;
    node && range.intersectsNode(node);
    node = walker.nextNode()
  ) {
    if (node instanceof Text || node instanceof HTMLImageElement) nodes.push(node)
  }
  return nodes
}

function closedDetailsAround(node: Node): Element | null {
  return node.parentElement?.closest('details:not([open])') ?? null
}
