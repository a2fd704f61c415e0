import type { Point } from '#common/point.ts'
import { turnedAbout } from './box.ts'
import type { Shadow } from './figure.ts'

const figure: Point = { x: 0, y: 0 }

/** px to the right and down from what throws a shadow to where it falls. `turn` is added to its direction, in degrees. */
export const shadowDistance = (
  { deg, distance }: Pick<Shadow, 'deg' | 'distance'>,
  turn = 0,
): Point => turnedAbout(figure, { x: distance, y: 0 }, deg + turn)
