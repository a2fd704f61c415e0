import type { Obstacle } from '#office/drawing/geometry/drawing-config.ts'

/** px: no page is as wide or as high */
export const largerThanPages = 10_000

/** Whether text can stand beside it on any page. */
export const leavesRoomBeside = ({ left, right }: Obstacle): boolean =>
  right - left < largerThanPages
