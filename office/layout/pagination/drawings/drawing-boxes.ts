import {
  type DrawingConfig,
  type Obstacle,
  readNumber,
} from '#office/drawing/geometry/drawing-config.ts'

/** Whether the drawing stands by its paragraph and keeps text out. */
export const isObstacleOver = ({ alignment, obstacle }: DrawingConfig): boolean =>
  alignment === 'over' && obstacle !== undefined

/** The drawing itself; px from where its config counts */
export function boxOf({ left, top, width, height }: DrawingConfig): Obstacle {
  const [x, y] = [readNumber(left), readNumber(top)]
  return { left: x, top: y, right: x + readNumber(width), bottom: y + readNumber(height) }
}

/** Without the room at its top and bottom that text may stand in, as that for the tails of large initials. */
export function solidBoxOf(drawing: DrawingConfig): Obstacle {
  const box = boxOf(drawing)
  const { top, bottom } = drawing.obstacle ?? box
  return { ...box, top: Math.max(box.top, top), bottom: Math.min(box.bottom, bottom) }
}
