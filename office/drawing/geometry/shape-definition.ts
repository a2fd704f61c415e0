import type { Point } from '../math/point.ts'
import {
  builtinGuides,
  compileGuideFormula,
  compileGuideOperand,
  createGuideData,
  type GeometryData,
  type Guide,
} from './guides.ts'
import {
  buildArcCommand,
  buildPointCommand,
  type CommandBuilder,
  closeCommand,
  type OperandPoint,
  type PathCommand,
  scaleCommand,
} from './path-commands.ts'
import type {
  CommandDefinition,
  GeometryDefinition,
  NamedFormula,
  PathDefinition,
  PathFill,
} from './stored-outline.ts'

export interface ShapePath {
  readonly path: readonly PathCommand[]
  readonly stroke: boolean
  readonly fill: PathFill
}

/** Where an adjust handle is drawn. */
export interface HandlePosition {
  readonly pos: (data: GeometryData) => Point
}

export interface ConnectionSite {
  /** the direction that a line attached here takes, in 1/60000 degree */
  readonly ang: Guide
  readonly pos: (data: GeometryData) => Point
}

export interface TextRect {
  readonly l: number
  readonly t: number
  readonly r: number
  readonly b: number
}

/**
 * An outline ready to be worked out. Callers complete the data's box and adjust values and run
 * `updateShapeGuides`; the other members then only read the data.
 */
export interface PresetShapeDefinition {
  readonly name: string
  getAdjustValueNames(): string[]
  getDefaultAdjustValues(): Record<string, number>
  updateShapeGuides(data: GeometryData): void
  /** Outlines from files have no handles. */
  _getAdjustHandles(): HandlePosition[]
  getPaths(data: GeometryData): ShapePath[]
  getConnections(): ConnectionSite[]
  /** Undefined: texts take the whole box. */
  getTextRect(data: GeometryData): TextRect | undefined
}

/** Throws when the definition can't be read. */
export function compileShapeDefinition(
  name: string,
  definition: GeometryDefinition,
): PresetShapeDefinition {
  const connectionList = definition.connectionList ?? []
  const adjustValueList = (definition.adjustValueList ?? []).filter(isFreeName)
  const shapeGuideList = (definition.shapeGuideList ?? []).filter(isFreeName)
  const emptyBox = createGuideData({ l: 0, t: 0, r: 0, b: 0, w: 0, h: 0 })
  const defaults = adjustValueList.map(({ name, fmla }): [string, number] => [
    name,
    compileGuideFormula(fmla)(emptyBox),
  ])
  const guides = shapeGuideList.map(({ name, fmla }) => ({
    name,
    value: compileGuideFormula(fmla),
  }))
  const sites = connectionList.map(({ ang, pos }) => ({
    ang: compileGuideOperand(ang),
    pos: compilePoint(pos),
  }))
  const paths = (definition.pathList ?? []).map(compilePath)

  return {
    name,
    getAdjustValueNames: () => defaults.map(([name]) => name),
    getDefaultAdjustValues: () => createGuideData(Object.fromEntries(defaults)),
    updateShapeGuides(data) {
      for (const guide of guides) data[guide.name] = guide.value(data)
    },
    _getAdjustHandles: () => [],
    getPaths: data => paths.map(path => path(data)),
    getConnections: () => [...sites],
    getTextRect: definition.rect ? compileTextRect(definition.rect) : () => undefined,
  }
}

function compileTextRect(
  rect: NonNullable<GeometryDefinition['rect']>,
): (data: GeometryData) => TextRect {
  const start = compilePoint({ x: rect.l, y: rect.t })
  const end = compilePoint({ x: rect.r, y: rect.b })
  return data => {
    const { x: l, y: t } = start(data)
    const { x: r, y: b } = end(data)
    return { l, t, r, b }
  }
}

/** Nothing reads a guide that is named like a built-in one, but "w" or "h" would change the box. */
const isFreeName = ({ name }: NamedFormula) => !builtinGuides.has(name)

export function compilePoint(point: OperandPoint): (data: GeometryData) => Point {
  const x = compileGuideOperand(point.x)
  const y = compileGuideOperand(point.y)
  return data => ({ x: x(data), y: y(data) })
}

function compilePath(definition: PathDefinition): (data: GeometryData) => ShapePath {
  const stroke = definition.stroke ?? true
  const fill = definition.fill ?? 'norm'
  const space = { w: definition.w ?? 0, h: definition.h ?? 0 }
  const builders = definition.paths.map(compileCommand)
  return data => {
    const path: PathCommand[] = []
    let start: Point = { x: 0, y: 0 }
    let current = start
    for (const build of builders) {
      for (const command of build(data, current)) {
        path.push(scaleCommand(command, data, space))
        if (command.action === 'M') start = command
        // Closing an outline takes the pen back to where it began.
        current = command.action === 'Z' ? start : command
      }
    }
    return { path, stroke, fill }
  }
}

const drawNothing: CommandBuilder = () => []

/** An unknown command, or a curve with the wrong number of points, is left out of the path. */
function compileCommand(command: CommandDefinition): CommandBuilder {
  const curve = (action: 'Q' | 'C', count: number) => {
    const points = needed(command, 'points')
    return points.length === count ? buildPointCommand(action, points) : drawNothing
  }
  switch (command.action) {
    case 'moveTo':
      return buildPointCommand('M', [needed(command, 'point')])
    case 'lnTo':
      return buildPointCommand('L', [needed(command, 'point')])
    case 'quadBezTo':
      return curve('Q', 2)
    case 'cubicBezTo':
      return curve('C', 3)
    case 'arcTo':
      return buildArcCommand(needed(command, 'arcAttrs'))
    case 'close':
      return closeCommand
    default:
      return drawNothing
  }
}

function needed<K extends 'point' | 'points' | 'arcAttrs'>(
  command: CommandDefinition,
  member: K,
): NonNullable<CommandDefinition[K]> {
  const value = command[member]
  if (value == null) throw new Error(`The path command "${command.action}" has no ${member}`)
  return value
}
