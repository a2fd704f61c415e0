import { elementOf } from '#office/model/dom/tree.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { firstSegment, lastSegment } from '#office/view/core/pm-element/segments.ts'

const paragraphs = '.orli-o-doc-pm-block'

/**
 * For a triple click: has the selection reach to the ends of its paragraph, which may lie on other pages. The browser
 * selects a single line, as each is a block of its own.
 */
export function selectWholeParagraphs(): void {
  const selection = document.getSelection()
  // Nothing is selected where the mouse moves the pages.
  if (!selection?.rangeCount || selection.isCollapsed) return
  const { startContainer, endContainer, endOffset } = selection.getRangeAt(0)
  const first = findParagraph(startContainer)
  // Browsers end the selection of a whole block at the start of the next one.
  const next = findParagraph(endContainer)
  const last = endOffset === 0 && next !== first ? (paragraphBefore(next) ?? first) : next
  if (!first || !last) return
  const start = findChildContainer(firstSegment(first))
  const end = findChildContainer(lastSegment(last))
  if (start && end) selection.setBaseAndExtent(start, 0, end, end.childNodes.length)
}

/** Undefined where something else stands above it, or it is the first one of its page. */
function paragraphBefore(paragraph: Element | null): Element | undefined {
  let at = paragraph
  while (at && !at.previousElementSibling) at = at.parentElement
  const before = at?.previousElementSibling
  return before?.matches(paragraphs) ? before : undefined
}

/** The part on its page of the paragraph that the node lies in. */
export function findParagraph(node: Node): Element | null {
  return elementOf(node)?.closest(paragraphs) ?? null
}
