import { isTextNode } from '#office/model/dom/node-kinds.ts'
import { firstDescendant } from '#office/model/dom/tree.ts'
import {
  isOffsetElement,
  readOffset,
  readSize,
  writeOffset,
  writeSize,
} from '../pm-element/element-kinds.ts'
import { ensureRecord, peekRecord } from '../pm-element/element-record.ts'
import { PmElement } from '../pm-element/pm-element.ts'

/**
 * Cuts a text element in two, which both stand for the text's node. Gives the second one, which has no place in the page yet;
 * undefined where one of them would be empty.
 */
export function splitTextElement(element: Element, offset: number): Element | undefined {
  const text = firstDescendant(element)
  if (!text || !isTextNode(text) || offset <= 0 || offset >= text.length) return undefined
  const rest = element.cloneNode(true) as Element
  const restText = firstDescendant(rest) as Text
  restText.data = text.data.slice(offset)
  text.data = text.data.slice(0, offset)
  // What is drawn outside the document has no positions.
  if (!isOffsetElement(element)) return rest
  writeOffset(rest, (readOffset(element) ?? 0) + offset)
  writeSize(rest, (readSize(element) ?? 0) - offset)
  writeSize(element, offset)
  new PmElement(element).insertNextSegment(rest)
  ensureRecord(rest).node = peekRecord(element)?.node
  return rest
}
