import { seenBrightness } from '#common/seen-brightness.ts'

/** of 255: lighter letters are lost on white */
const lightest = 215

/** of the letters' size: pages draw closer lines by their `LineBox`, and a copy would have them cover each other */
const closestLines = 0.9

/**
 * Light letters stand on dark slides and shapes, which the clipboard doesn't get. Where nothing in the copy is behind
 * them, they take the colour of the text that they are pasted into. Lines that are closer than letters are high get the
 * usual distance.
 */
export function makeLegible(copy: Element): void {
  for (const element of copy.querySelectorAll<HTMLElement>('[style*="color"]')) {
    const { style } = element
    // The engine writes colours as numbers, and browsers give these back as "rgb(…)".
    const [red = 0, green = 0, blue = 0] = style.color.match(/\d+/g)?.map(Number) ?? []
    const isLight = seenBrightness(red, green, blue) > lightest
    if (isLight && !hasGround(element, copy)) style.removeProperty('color')
  }
  for (const { style } of copy.querySelectorAll<HTMLElement>('[style*="line-height"]')) {
    if (Number(style.lineHeight) < closestLines) style.removeProperty('line-height')
  }
}

function hasGround(element: HTMLElement, copy: Element): boolean {
  for (let at: HTMLElement | null = element; at && at !== copy; at = at.parentElement) {
    const { backgroundColor } = at.style
    if (backgroundColor && backgroundColor !== 'transparent') return true
  }
  return false
}
