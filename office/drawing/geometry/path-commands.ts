import type { Point } from '../math/point.ts'
import { arcEndPoint } from './ellipse-arc.ts'
import {
  angleToRadians,
  compileGuideOperand,
  type GeometryData,
  type GuideOperand,
  halfTurn,
  wholeTurn,
} from './guides.ts'

/** One drawing command, with absolute coordinates in the box's units. */
export type PathCommand =
  | { readonly action: 'M' | 'L'; readonly x: number; readonly y: number }
  | {
      readonly action: 'Q'
      readonly x1: number
      readonly y1: number
      readonly x: number
      readonly y: number
    }
  | {
      readonly action: 'C'
      readonly x1: number
      readonly y1: number
      readonly x2: number
      readonly y2: number
      readonly x: number
      readonly y: number
    }
  | {
      readonly action: 'A'
      readonly rx: number
      readonly ry: number
      /** rotation of the x axis, always 0 */
      readonly a: 0
      /** large-arc flag */
      readonly b: 0 | 1
      /** sweep flag */
      readonly c: 0 | 1
      readonly x: number
      readonly y: number
    }
  | { readonly action: 'Z' }

export interface OperandPoint {
  readonly x: GuideOperand
  readonly y: GuideOperand
}

/** A part of an ellipse that begins where the pen is. */
export interface ArcOperands {
  /** half the ellipse's width */
  readonly wR: GuideOperand
  /** half its height */
  readonly hR: GuideOperand
  /** the angle at which the pen stands on the ellipse */
  readonly stAng: GuideOperand
  /** how far it goes from there, clockwise where positive */
  readonly swAng: GuideOperand
}

/** The coordinates that a path is written in: its size, or 0 on an axis that uses the box's own. */
export interface PathSpace {
  readonly w: number
  readonly h: number
}

/** Gives a command's records in path space; `current` is where the command before it ended. */
export type CommandBuilder = (data: GeometryData, current: Point) => readonly PathCommand[]

/** From path space to the box. */
export function scaleCommand(
  command: PathCommand,
  data: GeometryData,
  space: PathSpace,
): PathCommand {
  if (command.action === 'Z' || !(space.w || space.h)) return command
  const scaleX = (x: number) => (space.w ? (x * data.w!) / space.w : x)
  const scaleY = (y: number) => (space.h ? (y * data.h!) / space.h : y)
  const end = { x: scaleX(command.x), y: scaleY(command.y) }
  switch (command.action) {
    case 'A':
      return { ...command, rx: scaleX(command.rx), ry: scaleY(command.ry), ...end }
    case 'Q':
      return { ...command, x1: scaleX(command.x1), y1: scaleY(command.y1), ...end }
    case 'C': {
      const { x1, y1, x2, y2 } = command
      const controls = { x1: scaleX(x1), y1: scaleY(y1), x2: scaleX(x2), y2: scaleY(y2) }
      return { ...command, ...controls, ...end }
    }
    default:
      return { ...command, ...end }
  }
}

type PointAction = 'M' | 'L' | 'Q' | 'C'

/** A command made of points, those that bend it first. */
export function buildPointCommand(
  action: PointAction,
  points: readonly OperandPoint[],
): CommandBuilder {
  const operands = points.flatMap(({ x, y }) => [x, y])
  // Files draw with constants, and some of their shapes have thousands of points.
  if (operands.every(operand => typeof operand === 'number')) {
    const commands = [pointCommand(action, operands)]
    return () => commands
  }
  const guides = operands.map(compileGuideOperand)
  return data => [
    pointCommand(
      action,
      guides.map(guide => guide(data)),
    ),
  ]
}

/** `coordinates`: x and y of each point that the action takes. */
function pointCommand(action: PointAction, coordinates: readonly number[]): PathCommand {
  const [a = 0, b = 0, c = 0, d = 0, e = 0, f = 0] = coordinates
  if (action === 'C') return { action, x1: a, y1: b, x2: c, y2: d, x: e, y: f }
  if (action === 'Q') return { action, x1: a, y1: b, x: c, y: d }
  return { action, x: a, y: b }
}

/** One arc, or for a full turn two half ones: an arc that ends where it starts draws nothing. */
export function buildArcCommand(arc: ArcOperands): CommandBuilder {
  const wR = compileGuideOperand(arc.wR)
  const hR = compileGuideOperand(arc.hR)
  const start = compileGuideOperand(arc.stAng)
  const sweep = compileGuideOperand(arc.swAng)
  return (data, current) => {
    const radii = { x: wR(data), y: hR(data) }
    const startAngle = start(data)
    const wanted = sweep(data)
    const reduced = wanted % wholeTurn
    const fullTurn = wanted !== 0 && reduced === 0
    const turn = fullTurn ? halfTurn : reduced

    const first = arcTo(radii, startAngle, turn, current)
    const record = (end: Point): PathCommand => ({
      action: 'A',
      rx: radii.x,
      ry: radii.y,
      a: 0,
      b: Math.abs(turn) > halfTurn ? 1 : 0,
      c: turn < 0 ? 0 : 1,
      ...end,
    })
    if (!fullTurn) return [record(first)]
    return [record(first), record(arcTo(radii, startAngle - halfTurn, halfTurn, first))]
  }
}

function arcTo(radii: Point, start: number, sweep: number, from: Point): Point {
  const [startAngle, endAngle] = [angleToRadians(start), angleToRadians(start + sweep)]
  return arcEndPoint(radii.x, radii.y, startAngle, from.x, from.y, endAngle)
}

export const closeCommand: CommandBuilder = () => [{ action: 'Z' }]
