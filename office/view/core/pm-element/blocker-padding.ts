import { ensureRecord, peekRecord } from './element-record.ts'

/**
 * Padding that moves an element's content below something that floats over the page, in px. Less than 0 moves it up,
 * so that the element's own space is out of its page's text.
 */
export function blockerPaddingOf(element: Element): number {
  return peekRecord(element)?.blockerPadding ?? 0
}

export function setBlockerPadding(element: Element, amount = 0): void {
  if (amount === 0) {
    removeBlockerPadding(element)
    return
  }
  const record = ensureRecord(element)
  const { style } = element as HTMLElement
  record.savedPaddingTop ??= style.paddingTop
  record.blockerPadding = amount
  const padding = (Number.parseFloat(record.savedPaddingTop) || 0) + Math.max(amount, 0)
  style.paddingTop = `${padding}px`
  style.marginTop = amount < 0 ? `${amount}px` : ''
}

export function removeBlockerPadding(element: Element): void {
  const record = peekRecord(element)
  if (record?.savedPaddingTop === undefined) return
  const { style } = element as HTMLElement
  style.paddingTop = record.savedPaddingTop
  style.marginTop = ''
  record.savedPaddingTop = undefined
  record.blockerPadding = undefined
}
