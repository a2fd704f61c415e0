import { escapeHtmlText } from '#common/markup/html-escape.ts'
import { normalizeLineBreaks } from '#common/text/line-breaks.ts'
import { offsetAttribute } from './offset-segment.ts'

/** Lines of an element. Fewer would make many elements, and more would make long ones. */
const linesTogether = /(?:[^\n]*\n){1,100}|[^\n]+$/g

/** Shows a text as it is written. Each element says which part of it it has, as when the text is rendered. */
export function plainMarkup(text: string): string {
  const parts = normalizeLineBreaks(text).match(linesTogether) ?? []
  let start = 0
  return parts
    .map(part => {
      const place = `${start}-${start + part.length - 1}`
      start += part.length
      return `<div ${offsetAttribute}="${place}" style="white-space: pre-wrap">${escapeHtmlText(part)}</div>`
    })
    .join('')
}
