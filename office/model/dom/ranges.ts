import { isSafari } from '#common/browser.ts'

export function getSelectionRange(document: Document = globalThis.document): Range | null {
  const selection = document.getSelection()
  return selection?.rangeCount ? selection.getRangeAt(0) : null
}

let measured: Range | undefined

/**
 * A part of one node, to be measured at once, as the next call moves the range: offsets count characters of a text, else
 * children. Browsers keep every range true to the page until they collect it as garbage, so that thousands of new ones would
 * slow each change of the page down.
 */
export function rangeToMeasure(node: Node, from: number, to = from): Range {
  measured ??= document.createRange()
  measured.setStart(node, from)
  measured.setEnd(node, to)
  return measured
}

/** The rectangle of a part of one node: offsets count characters of a text, else children. */
export function getRangeClientRect(node: Node, from: number, to = from): DOMRect {
  if (!node.ownerDocument) return new DOMRect()
  const range = rangeToMeasure(node, from, to)
  // Safari gives a collapsed range no bounding rectangle.
  const first = isSafari && range.collapsed ? range.getClientRects()[0] : undefined
  return first ?? range.getBoundingClientRect()
}
