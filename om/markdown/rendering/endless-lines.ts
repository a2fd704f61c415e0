/** Characters. Nobody scrolls sideways to the end of a longer line, and the browser lays out all of it. */
const longestLine = 10_000

/** Lets endless lines wrap in code, cells and other elements that would keep them whole. */
export function wrapEndlessLines(element: Element): void {
  if (!(element instanceof HTMLElement)) return
  const keepsLines = isCode(element) || element.style.whiteSpace === 'pre'
  const isOneLine = element.localName === 'nobr' || element.style.whiteSpace === 'nowrap'
  // A cell breaks lines between words alone, so its longest word counts.
  const isCell = element instanceof HTMLTableCellElement
  if (!keepsLines && !isOneLine && !isCell) return

  const text = element.textContent
  if (text.length <= longestLine) return
  const lines = isOneLine ? [text] : text.split(keepsLines ? '\n' : /\s/)
  if (lines.every(({ length }) => length <= longestLine)) return
  element.style.overflowWrap = 'anywhere'
  element.style.whiteSpace = keepsLines ? 'pre-wrap' : 'normal'
}

function isCode({ localName, parentElement }: Element): boolean {
  return localName === 'pre' || (localName === 'code' && parentElement?.localName === 'pre')
}
