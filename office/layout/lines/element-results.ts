import type { InlineItem } from '#common/text/lines/inline-items.ts'
import type { InlineResult, LineResult } from '#common/text/lines/line-results.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'

// What the line breaker keeps on the elements of a paragraph, for those who look at its lines later.

const itemName = 'line_breaker:inline_item'
const inlineResultName = 'line_breaker:inline_result'
const lineResultName = 'line_breaker:line_result'

const read = <Value>(element: Element, name: string) =>
  peekRecord(element)?.data?.[name] as Value | undefined

/** What an inline element was described as before its paragraph was broken. */
export function getInlineItem(element: Element): InlineItem | undefined {
  return read(element, itemName)
}

export function setInlineItem(element: Element, item: InlineItem): void {
  new PmElement(element).setData(itemName, item)
}

/** What became of an inline element, or of the part of it that its line has. */
export function getInlineResult(element: Element): InlineResult | undefined {
  return read(element, inlineResultName)
}

export function setInlineResult(element: Element, result: InlineResult): void {
  new PmElement(element).setData(inlineResultName, result)
}

export function getLineResult(line: Element): LineResult | undefined {
  return read(line, lineResultName)
}

export function setLineResult(line: Element, result: LineResult): void {
  new PmElement(line).setData(lineResultName, result)
}

/** The index of the segment's first line among the lines of the whole paragraph; undefined for one without lines. */
export function firstLineOf(segment: Element): number | undefined {
  const line = findChildContainer(segment)?.firstElementChild
  return line ? lineIndexOf(line) : undefined
}

export function lineIndexOf(line: Element): number | undefined {
  return read(line, 'line_index')
}
