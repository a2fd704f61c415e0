import { useHighlightStore } from '#om/shell/stores/highlight.ts'
import type { PdfHighlight } from './pdf-highlight.ts'

/** The element that marks a part of a page, for a layer that counts in page units. */
export function createHighlightMark({ x0, y0, x1, y1, type }: PdfHighlight): HTMLElement {
  const mark = document.createElement('div')
  const kind = type === 'image' ? 'media' : 'default'
  mark.className = `orli-om-pdf-page-highlight ${useHighlightStore().getClassForView(kind)}`
  Object.assign(mark.style, {
    left: `${x0}px`,
    top: `${y0}px`,
    width: `${x1 - x0}px`,
    height: `${y1 - y0}px`,
  })
  return mark
}
