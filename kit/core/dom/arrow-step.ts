import { isDownArrow, isLeftArrow, isRightArrow, isUpArrow } from './keys.ts'

/**
 * Where an arrow key leads in a row of things: 1 to the next, -1 to the one before, 0 for other keys.
 * Left and right follow the direction in which the element reads.
 */
export function arrowStep(event: KeyboardEvent, row: Element): -1 | 0 | 1 {
  if (isUpArrow(event)) return -1
  if (isDownArrow(event)) return 1
  if (!isLeftArrow(event) && !isRightArrow(event)) return 0
  const isRightToLeft = getComputedStyle(row).direction === 'rtl'
  return isLeftArrow(event) === isRightToLeft ? 1 : -1
}
