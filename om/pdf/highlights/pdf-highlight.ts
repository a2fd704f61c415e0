import type { HighlightRecord } from '#om/shell/stores/highlight.ts'

/** A box on a page that the host wants marked: page units from the page's top left corner. */
export interface PdfHighlight {
  /** from 1 */
  readonly page_number: number
  readonly x0: number
  readonly y0: number
  readonly x1: number
  readonly y1: number
  /** "image" for the style of media highlights */
  readonly type?: unknown
}

const measures = ['page_number', 'x0', 'y0', 'x1', 'y1'] as const

export function isPdfHighlight(
  record: HighlightRecord | null,
): record is HighlightRecord & PdfHighlight {
  return Boolean(record) && measures.every(name => typeof record![name] === 'number')
}
