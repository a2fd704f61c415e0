import type { Size } from '#common/size.ts'

/** px; where the first of a row of windows stands, and how far the next one is from it */
export const cascadeStart = 10
export const cascadeStep = 30

interface Place {
  /** px */
  readonly x: number
  readonly y: number
}

/**
 * Where the next window stands, which is at `next` if it fits. Below the room's end, the next row begins at
 * the top; beyond its side, the rows go on from the left.
 */
export function placeInCascade(next: Place, window: Size, room: Size): Place {
  const isTooWide = next.x + window.width > room.width
  const isTooHigh = next.y + window.height > room.height
  if (isTooWide) {
    return { x: cascadeStart, y: isTooHigh || next.x === cascadeStart ? cascadeStart : next.y }
  }
  return isTooHigh ? { x: next.x + cascadeStep, y: cascadeStart } : next
}
