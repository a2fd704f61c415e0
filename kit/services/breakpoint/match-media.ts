export type MediaState = 'match' | 'unmatch'

/**
 * Tells whether the page matches a media query, at once and again on every change.
 * Gives a function that ends this.
 */
export function registerMatchMedia(
  query: string,
  callback: (state: MediaState, event: MediaQueryList | MediaQueryListEvent) => void,
): () => void {
  if (typeof window === 'undefined' || typeof window.matchMedia !== 'function') return () => {}

  const list = window.matchMedia(query)
  const report = (event: MediaQueryList | MediaQueryListEvent) =>
    callback(event.matches ? 'match' : 'unmatch', event)

  // Older web views know only the listener registration that media query lists once had.
  const standard = typeof list.addEventListener === 'function'
  if (standard) list.addEventListener('change', report)
  else list.addListener(report)
  report(list)

  return () => {
    if (standard) list.removeEventListener('change', report)
    else list.removeListener(report)
  }
}
