import type { InlineResult } from '#common/text/lines/line-results.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { measureTextMetrics } from '../../text/measuring/text-metrics.ts'
import { findOriginal } from './copying/originals.ts'

/**
 * Texts stay at their tab stops, though numbers are wider or narrower than before. The tabs fit the former texts, as they
 * were adjusted to these: a number may change several times while pages are still to come.
 */
export function adjustTabs(line: Element, formerTexts: ReadonlyMap<Element, string>): void {
  /** px that what follows stands too far right */
  let shift = 0
  let tab: { readonly element: HTMLElement; readonly type: string; grown: number } | undefined
  const closeTab = () => {
    if (!tab) return
    // So much of a text that grows comes to stand before its tab stop, and the rest behind it.
    const share = tab.type === 'right' ? 1 : tab.type === 'center' ? 0.5 : 0
    const { style } = tab.element
    const change = -(shift + tab.grown * share)
    style.width = `${Math.max(0, Number.parseFloat(style.width) + change)}px`
    shift = tab.grown * (1 - share)
  }
  for (const element of line.children) {
    const inline = inlineResultOf(element)
    if (!inline) continue
    const formerText = formerTexts.get(element)
    if (inline.item.type === 'tab') {
      closeTab()
      const drawn = element.querySelector<HTMLElement>('.orli-o-doc-pm-tab')
      const type = inline.displayTabStop?.type ?? 'left'
      tab = drawn ? { element: drawn, type, grown: 0 } : undefined
    } else if (formerText !== undefined) {
      const widthOf = (text: string) => measureTextMetrics(text, inline.displayStyle).width
      const grown = widthOf(element.textContent) - widthOf(formerText)
      if (tab) tab.grown += grown
      else shift += grown
    }
  }
  closeTab()
}

/** The element of a line that the field stands in */
export function findInline(field: Element): Element | undefined {
  let at: Element | null = field
  while (at && !inlineResultOf(at)) at = at.parentElement
  return at ?? undefined
}

/** What the line breaker noted on the element, or on the one that it is a copy of. */
function inlineResultOf(copy: Element): InlineResult | undefined {
  const original = (findOriginal(copy) as Element | undefined) ?? copy
  return PmElement.fly(original)?.getData('line_breaker:inline_result')
}
