import { isSafari } from '#common/browser.ts'

export function getSelectionRange(document: Document = globalThis.document): Range | null {
  const selection = document.getSelection()
  return selection?.rangeCount ? selection.getRangeAt(0) : null
}

/** The rectangle of a part of one node: offsets count characters of a text, else children. */
export function getRangeClientRect(node: Node, from: number, to = from): DOMRect {
  if (!node.ownerDocument) return new DOMRect()
  const range = node.ownerDocument.createRange()
  range.setStart(node, from)
  range.setEnd(node, to)
  // Safari gives a collapsed range no bounding rectangle.
  const first = isSafari && range.collapsed ? range.getClientRects()[0] : undefined
  return first ?? range.getBoundingClientRect()
}
