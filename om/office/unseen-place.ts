import type { Size } from '#common/size.ts'

/**
 * Adds an element to the page for things that have to be laid out, but not seen, heard or reached by anybody. Nothing
 * around it moves.
 */
export function appendUnseenPlace({ width, height }: Size): HTMLElement {
  const place = document.createElement('div')
  place.style.cssText = `position: fixed; inset: 0 auto auto 0; width: ${width}px; height: ${height}px; contain: strict; visibility: hidden`
  place.inert = true
  document.body.append(place)
  return place
}
