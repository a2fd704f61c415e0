import { isRightToLeft } from '../dom/is-right-to-left.ts'
import type { Point } from './align-manager.ts'

export interface Placement {
  /** such as "tl->bl" */
  readonly pos: string
  readonly offset: Point
}

/**
 * The placement on the container's page. Components say "left" for the side where a line begins,
 * which is the right one on a page that reads from right to left.
 */
export function inReadingDirection(placement: Placement, container: HTMLElement): Placement {
  if (!isRightToLeft(container)) return placement
  const { pos, offset } = placement
  const mirrored = pos.replace(/[lr]/g, letter => (letter === 'l' ? 'r' : 'l'))
  return { pos: mirrored, offset: [-offset[0], offset[1]] }
}
