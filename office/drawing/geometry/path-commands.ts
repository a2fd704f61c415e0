import { arcEndPoint, type Point } from './ellipse-arc.ts'
import {
  compileGuideOperand,
  FULL_TURN,
  type GeometryData,
  type GuideOperand,
  HALF_TURN,
  toRadians,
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

export interface ArcOperands {
  readonly wR: GuideOperand
  readonly hR: GuideOperand
  readonly stAng: GuideOperand
  readonly swAng: GuideOperand
}

/** The coordinates that a path is written in: its size, or 0 on an axis that uses the box's own. */
export interface PathSpace {
  readonly w: number
  readonly h: number
}

/** Gives a command's records; `current` is the path's current point, in path space. */
export type CommandBuilder = (data: GeometryData, current: Point) => PathCommand[]

const scaleX = (x: number, data: GeometryData, space: PathSpace) =>
  space.w ? (x * data.w!) / space.w : x
const scaleY = (y: number, data: GeometryData, space: PathSpace) =>
  space.h ? (y * data.h!) / space.h : y

/** A command's end point in path space. */
export function toPathSpace({ x, y }: Point, data: GeometryData, space: PathSpace): Point {
  return {
    x: space.w ? (x * space.w) / data.w! : x,
    y: space.h ? (y * space.h) / data.h! : y,
  }
}

/**
 * A command made of points. Each point's coordinates are named by its suffix: a cubic's are "1",
 * "2" and "", which gives x1, y1, x2, y2, x, y.
 */
export function buildPointCommand(
  action: 'M' | 'L' | 'Q' | 'C',
  points: readonly OperandPoint[],
  suffixes: readonly string[],
  space: PathSpace,
): CommandBuilder {
  const compiled = points.map((point, index) => ({
    x: compileGuideOperand(point.x),
    y: compileGuideOperand(point.y),
    xName: `x${suffixes[index]}`,
    yName: `y${suffixes[index]}`,
  }))
  return data => {
    const command: Record<string, number | string> = { action }
    for (const { x, y, xName, yName } of compiled) {
      command[xName] = scaleX(x(data), data, space)
      command[yName] = scaleY(y(data), data, space)
    }
    return [command as unknown as PathCommand]
  }
}

/** One arc, or for a full turn two half ones: an arc that ends where it starts draws nothing. */
export function buildArcCommand(arc: ArcOperands, space: PathSpace): CommandBuilder {
  const wR = compileGuideOperand(arc.wR)
  const hR = compileGuideOperand(arc.hR)
  const start = compileGuideOperand(arc.stAng)
  const sweep = compileGuideOperand(arc.swAng)
  return (data, current) => {
    const radii = { x: wR(data), y: hR(data) }
    const startAngle = start(data)
    const wanted = sweep(data)
    const reduced = wanted % FULL_TURN
    const fullTurn = wanted !== 0 && reduced === 0
    const turn = fullTurn ? HALF_TURN : reduced

    const first = arcTo(radii, startAngle, turn, current)
    const record = (end: Point): PathCommand => ({
      action: 'A',
      rx: scaleX(radii.x, data, space),
      ry: scaleY(radii.y, data, space),
      a: 0,
      b: Math.abs(turn) > HALF_TURN ? 1 : 0,
      c: turn < 0 ? 0 : 1,
      x: scaleX(end.x, data, space),
      y: scaleY(end.y, data, space),
    })
    if (!fullTurn) return [record(first)]
    return [record(first), record(arcTo(radii, startAngle - HALF_TURN, HALF_TURN, first))]
  }
}

function arcTo(radii: Point, start: number, sweep: number, from: Point): Point {
  const [startAngle, endAngle] = [toRadians(start), toRadians(start + sweep)]
  return arcEndPoint(radii.x, radii.y, startAngle, from.x, from.y, endAngle)
}

export const closeCommand: CommandBuilder = () => [{ action: 'Z' }]
