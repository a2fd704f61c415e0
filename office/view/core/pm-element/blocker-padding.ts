import { ensureRecord, peekRecord } from './element-record.ts'

/** Padding that moves an element's content below something that floats over the page, in px. */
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
  style.paddingTop = `${(Number.parseFloat(record.savedPaddingTop) || 0) + amount}px`
}

export function removeBlockerPadding(element: Element): void {
  const record = peekRecord(element)
  if (record?.savedPaddingTop === undefined) return
  ;(element as HTMLElement).style.paddingTop = record.savedPaddingTop
  record.savedPaddingTop = undefined
  record.blockerPadding = undefined
}
