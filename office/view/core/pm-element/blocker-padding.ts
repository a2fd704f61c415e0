import { ensureRecord, peekRecord } from './element-record.ts'

/**
 * The px by which an element stands lower than right below the one before, as below a drawing that floats over the page.
 * Less than 0 leaves out some of the space above the element's text, as at the top of a page.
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
  // There is no padding below 0: a margin moves elements up.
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
