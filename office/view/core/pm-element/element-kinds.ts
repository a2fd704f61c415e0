import { ensureRecord, peekRecord } from './element-record.ts'

export const contentClass = 'DocEngine-content'
export const lineClass = 'orli-o-doc-pm-line'
export const pageClass = 'orli-o-doc-pm-page'

// Kinds are told by selectors, not by `classList`: the browser makes such a list for each element that is asked, which takes ten
// times as long.

export function isContentElement(element: Element): boolean {
  return element.matches(`.${contentClass}`)
}

export function isLineElement(element: Element): boolean {
  return element.matches(`.${lineClass}`)
}

export function isPageElement(element: Element): boolean {
  return element.matches(`.${pageClass}`)
}

export function isTextElement(element: Element): boolean {
  return element.getAttribute('data-orli-inline-wrapper') === 'text'
}

/** It says how many positions of the document it takes up. */
export function isOffsetElement(element: Element): boolean {
  return readSize(element) !== null
}

/** It stands for a node, or a part of one. Lines take up positions, too, but stand for no node. */
export function isNodeElement(element: Element): boolean {
  return isOffsetElement(element) && !isLineElement(element)
}

/** It has a place in the tree that layout walks. Mark elements, decorations and widgets have none. */
export function isPmElement(element: Element): boolean {
  return (
    isOffsetElement(element) ||
    isLineElement(element) ||
    isPageElement(element) ||
    isContentElement(element)
  )
}

/** How many positions of the document the element takes up; null for elements that stand for no part of it. */
export function readSize(element: Element): number | null {
  const known = peekRecord(element)?.size
  if (known !== undefined) return known
  const size = readInteger(element, 'pm-size')
  // Most elements without a size never get a record either.
  if (size !== null) ensureRecord(element).size = size
  return size
}

/** The positions from the start of the node or line around the element to its own start; null as for `readSize`. */
export function readOffset(element: Element): number | null {
  const known = peekRecord(element)?.offset
  if (known !== undefined) return known
  const offset = readInteger(element, 'pm-offset')
  if (offset !== null) ensureRecord(element).offset = offset
  return offset
}

export function writeSize(element: Element, size: number): void {
  const record = ensureRecord(element)
  if (record.size === size) return
  record.size = size
  element.setAttribute('pm-size', String(size))
}

export function writeOffset(element: Element, offset: number): void {
  const record = ensureRecord(element)
  if (record.offset === offset) return
  record.offset = offset
  element.setAttribute('pm-offset', String(offset))
}

function readInteger(element: Element, name: string): number | null {
  const value = Number.parseInt(element.getAttribute(name) ?? '', 10)
  return Number.isNaN(value) ? null : value
}
