import type { Size } from '#common/size.ts'

/**
 * Takes in the page what is laid out like anything else, though nobody sees, hears or reaches it, and nothing around it
 * moves.
 */
export function appendUnseenPlace({ width, height }: Size): HTMLElement {
  const place = document.createElement('div')
  place.style.cssText = `position: fixed; inset: 0 auto auto 0; width: ${width}px; height: ${height}px; contain: strict; visibility: hidden`
  place.inert = true
  document.body.append(place)
  return place
}
