/** Calls `before` and `after` around every printing of the window. */
export function onPrintEvents(target: Window, before: () => void, after: () => void): void {
  if ('onbeforeprint' in target && 'onafterprint' in target) {
    target.addEventListener('beforeprint', before)
    target.addEventListener('afterprint', after)
    return
  }
  const printing = (target as Window).matchMedia('print')
  printing.addEventListener('change', () => (printing.matches ? before() : after()))
}
