/*
 * Builds the path commands and paths that arrows consist of, with points rounded as they enter a
 * command.
 */
import type { Point } from '#common/point.ts'
import type { CommandDefinition, PathDefinition } from '#office/drawing/geometry/stored-outline.ts'
import { round } from '../../round.ts'

export const move = (point: Point): CommandDefinition => ({
  action: 'moveTo',
  point: rounded(point),
})
export const lineTo = (point: Point): CommandDefinition => ({
  action: 'lnTo',
  point: rounded(point),
})
export const close: CommandDefinition = { action: 'close' }
/**
 * Curves need it directly, as their commands take several points.
 */
export const rounded = ({ x, y }: Point) => ({ x: round(x), y: round(y) })

/** A path with `w` and `h` of 0 counts in px of the shape's box. */
const inPx = { w: 0, h: 0 } as const

export const strokedPath = (paths: CommandDefinition[]): PathDefinition => ({
  ...inPx,
  fill: 'none',
  stroke: true,
  paths,
})

/**
 * A stroke would widen the head by the line's width. `toArrowShape` sets the fill to the line's
 * colour.
 */
export const filledPath = (paths: CommandDefinition[]): PathDefinition => ({
  ...inPx,
  fill: 'norm',
  stroke: false,
  paths,
})
