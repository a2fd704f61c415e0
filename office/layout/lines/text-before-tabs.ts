import type { InlineResult } from '#common/text/lines/line-results.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'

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
  const result = PmElement.fly(element)?.getData<InlineResult>('line_breaker:inline_result')
  return result?.item.type === 'tab'
}
