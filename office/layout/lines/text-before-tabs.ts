import { getInlineResult } from './element-results.ts'

/** Has only what follows the last tab of a justified line stretch: all else stands where its tab stop has it. */
export function keepTextBeforeTabs(line: DocumentFragment): void {
  const elements = [...line.children] as HTMLElement[]
  const last = elements.findLastIndex(isTab)
  for (const element of elements.slice(0, Math.max(last, 0))) {
    if (isTab(element)) continue
    const { style } = element
    style.display = 'inline-block'
    style.whiteSpace = 'pre'
    style.textAlignLast = 'auto'
    style.textAlign = 'left'
    style.textIndent = '0'
  }
}

function isTab(element: Element): boolean {
  const result = getInlineResult(element)
  return result?.item.type === 'tab'
}
