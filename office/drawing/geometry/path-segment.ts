/*
 * Evaluates a line or Bézier curve at one position as a weighted sum of its points, the pen's
 * start included, since a command carries only where it goes. Both axes share one set of weights.
 */
import type { Point } from '../math/point.ts'
import type { PathCommand } from './path-commands.ts'

const mix = (values: readonly number[], weights: readonly number[]) =>
  values.reduce((sum, value, index) => sum + value * weights[index]!, 0)

/** The point at t (0 to 1) of the line or curve from `start` along a command; arcs give none. */
export function pointOnSegment(start: Point, command: PathCommand, t: number): Point | undefined {
  const s = 1 - t
  switch (command.action) {
    case 'L': {
      const weights = [s, t]
      return {
        x: mix([start.x, command.x], weights),
        y: mix([start.y, command.y], weights),
      }
    }
    case 'Q': {
      // The weights add up to 1: t = 0.5 gives 0.25, 0.5 and 0.25, so t = 0 yields the start and t
      // = 1 the end.
      const weights = [s * s, 2 * s * t, t * t]
      return {
        x: mix([start.x, command.x1, command.x], weights),
        y: mix([start.y, command.y1, command.y], weights),
      }
    }
    case 'C': {
      const weights = [s ** 3, 3 * s * s * t, 3 * s * t * t, t ** 3]
      return {
        x: mix([start.x, command.x1, command.x2, command.x], weights),
        y: mix([start.y, command.y1, command.y2, command.y], weights),
      }
    }
    // Moves and closings end here too, not just arcs.
    default:
      return undefined
  }
}
