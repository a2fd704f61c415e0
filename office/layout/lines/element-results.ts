import type { InlineItem } from '#common/text/lines/inline-items.ts'
import type { LineBoxMetrics } from '#common/text/lines/line-box-metrics.ts'
import type { InlineResult, LineResult } from '#common/text/lines/line-results.ts'
import type { TextRectInfo } from '#office/model/schema/editable-type.ts'
import { findChildContainer } from '#office/view/core/pm-element/children.ts'
import { peekRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import type { LineRange } from './line-creator.ts'

// What the line breaker keeps on the elements of a paragraph, for those who look at its lines later.

declare module '#office/view/core/pm-element/element-data.ts' {
  interface ElementData {
    /** what an inline element was described as before its paragraph was broken */
    'line_breaker:inline_item': InlineItem
    /** what became of an inline element, or of the part of it that its line has */
    'line_breaker:inline_result': InlineResult
    'line_breaker:line_result': LineResult

    // Of the element of a paragraph:
    line_count: number

    // Of the element of a line:
    /** among all lines of the paragraph */
    line_index: number
    /** the CSS line height that it was measured with */
    line_height: number
    /** px, with the margins on both sides */
    line_length: number
    /** the line's room, without the margins */
    line_content_range: LineRange
    /** what its content covers of that, a list's marker included */
    inline_range: LineRange
    /** what its text covers of that */
    inline_content_range: LineRange
    /** the room that the paragraph's indents leave for the line's text */
    text_rect_info: TextRectInfo | undefined
    /** what stands before or after its text, such as a list's marker */
    'line_breaker:list_metrics': LineBoxMetrics
    /** px of the text of the list's marker */
    list_item_width: number
    /** px between that and the paragraph's text */
    list_item_padding: number
  }
}

export function getInlineItem(element: Element): InlineItem | undefined {
  return peekRecord(element)?.data?.['line_breaker:inline_item']
}

export function setInlineItem(element: Element, item: InlineItem): void {
  new PmElement(element).setData('line_breaker:inline_item', item)
}

export function getInlineResult(element: Element): InlineResult | undefined {
  return peekRecord(element)?.data?.['line_breaker:inline_result']
}

export function setInlineResult(element: Element, result: InlineResult): void {
  new PmElement(element).setData('line_breaker:inline_result', result)
}

export function getLineResult(line: Element): LineResult | undefined {
  return peekRecord(line)?.data?.['line_breaker:line_result']
}

export function setLineResult(line: Element, result: LineResult): void {
  new PmElement(line).setData('line_breaker:line_result', result)
}

/** The index of the segment's first line among the lines of the whole paragraph; undefined for one without lines. */
export function firstLineOf(segment: Element): number | undefined {
  const line = findChildContainer(segment)?.firstElementChild
  return line ? lineIndexOf(line) : undefined
}

export function lineIndexOf(line: Element): number | undefined {
  return peekRecord(line)?.data?.line_index
}
