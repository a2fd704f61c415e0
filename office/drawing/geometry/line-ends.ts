import { distanceSquared, type MutablePoint, type Point } from '../math/point.ts'
import type { PathCommand } from './path-commands.ts'
import { pointOnSegment } from './path-segment.ts'

type OpenCommand = Exclude<PathCommand, { action: 'Z' }>
type Curve = Extract<PathCommand, { action: 'C' }>

/** The control point of a curve beside one of its ends. */
export interface ControlPoint {
  readonly curve: Curve
  readonly fields: readonly ['x1', 'y1'] | readonly ['x2', 'y2']
  /** the other end of the curve: a copy, as a head there moves that end itself */
  readonly farEnd: Point
}

/** An end of a line where an arrow head can sit. */
export interface LineEnd {
  /** The path's own command, which is moved to shorten the line. Lines are made of guides: no other path shares it. */
  readonly end: MutablePoint
  /** in radians, from the end into the line */
  readonly direction: number
  /** how much room the head has, squared */
  readonly lengthSquared: number
  readonly control?: ControlPoint
}

export const isOpen = (command: PathCommand | undefined): command is OpenCommand =>
  command !== undefined && command.action !== 'Z'

/** A head on a curve points along the line from the curve's end to the point at this share of it. */
const probeShare = 0.1

/**
 * The end at `end`, seen along the segment there. `towards` tells where on that segment the direction
 * is taken; a curve counts as long as the distance to the line's other end.
 */
function findLineEnd(
  end: Point,
  otherEnd: Point,
  segment: { readonly from: Point; readonly command: PathCommand; readonly towards: number },
): LineEnd | undefined {
  const probe = pointOnSegment(segment.from, segment.command, segment.towards)
  if (!probe) return undefined
  const isStraight = segment.command.action === 'L'
  const lengthSquared = distanceSquared(end, isStraight ? probe : otherEnd)
  if (!(lengthSquared > 0)) return undefined
  return { end, direction: Math.atan2(probe.y - end.y, probe.x - end.x), lengthSquared }
}

export function findHeadEnd(commands: readonly PathCommand[]): LineEnd | undefined {
  const [first, second] = commands
  const last = commands.at(-1)
  if (!isOpen(first) || !isOpen(second) || !isOpen(last)) return undefined
  const towards = second.action === 'L' ? 1 : probeShare
  const end = findLineEnd(first, last, { from: first, command: second, towards })
  if (!end || second.action !== 'C') return end
  return { ...end, control: { curve: second, fields: ['x1', 'y1'], farEnd: { ...second } } }
}

export function findTailEnd(commands: readonly PathCommand[]): LineEnd | undefined {
  const first = commands[0]
  const [beforeLast, last] = commands.slice(-2)
  if (!isOpen(first) || !isOpen(beforeLast) || !isOpen(last)) return undefined
  const towards = last.action === 'L' ? 0 : 1 - probeShare
  const end = findLineEnd(last, first, { from: beforeLast, command: last, towards })
  if (!end || last.action !== 'C') return end
  return { ...end, control: { curve: last, fields: ['x2', 'y2'], farEnd: { ...beforeLast } } }
}
