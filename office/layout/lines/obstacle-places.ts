import type { Obstacle } from '#office/drawing/geometry/drawing-config.ts'

/** px by which things may overlap or reach over an edge, and still count as clear of it: places and heights are rounded */
export const placeTolerance = 1

/** Gives the place alone, whatever else is known of the obstacle. */
export const moveDown = ({ left, top, right, bottom }: Obstacle, px: number): Obstacle => ({
  left,
  top: top + px,
  right,
  bottom: bottom + px,
})

export const moveAside = <Kind extends Obstacle>(obstacle: Kind, px: number): Kind =>
  px === 0 ? obstacle : { ...obstacle, left: obstacle.left + px, right: obstacle.right + px }
