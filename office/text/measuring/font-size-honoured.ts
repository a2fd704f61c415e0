import type { TextContext } from '#common/text/measuring/styled-context.ts'

/**
 * Whether text of this many px is as wide in an element as on a canvas. It isn't where the browser has a smallest font size
 * and draws the element's text larger. That would show in all three families, so one with equal widths is proof enough.
 */
export function isFontSizeHonoured(
  element: HTMLElement,
  context: TextContext,
  px: number,
): boolean {
  // So wide that a size that was raised by a single px shows.
  const text = 'mmmmmmmmmmlli'
  element.textContent = text
  return ['serif', 'sans-serif', 'monospace'].some(family => {
    const font = `${px}px ${family}`
    element.style.font = font
    context.font = font
    const difference = element.getBoundingClientRect().width - context.measureText(text).width
    return Math.abs(difference) < 0.5
  })
}
