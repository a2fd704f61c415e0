import type { Point } from './ellipse-arc.ts'
import {
  compileGuideFormula,
  compileGuideOperand,
  createGuideData,
  type GeometryData,
  type Guide,
  type GuideOperand,
} from './guides.ts'
import {
  type ArcOperands,
  buildArcCommand,
  buildPointCommand,
  type CommandBuilder,
  closeCommand,
  type OperandPoint,
  type PathCommand,
  type PathSpace,
  toPathSpace,
} from './path-commands.ts'

export type PathFill = 'norm' | 'none' | 'darken' | 'darkenLess' | 'lighten' | 'lightenLess'

/** An outline as a file or the preset table gives it: every coordinate is an operand. */
export interface GeometryDefinition {
  readonly adjustValueList?: readonly NamedFormula[]
  readonly shapeGuideList?: readonly NamedFormula[]
  readonly connectionList?: readonly { readonly ang: GuideOperand; readonly pos: OperandPoint }[]
  readonly rect?: Readonly<Record<'l' | 't' | 'r' | 'b', GuideOperand>>
  readonly pathList?: readonly PathDefinition[]
}

export interface NamedFormula {
  readonly name: string
  readonly fmla: string
}

export interface PathDefinition extends Partial<PathSpace> {
  readonly stroke?: boolean
  readonly fill?: PathFill
  readonly paths: readonly CommandDefinition[]
}

export interface CommandDefinition {
  readonly action: string
  readonly point?: OperandPoint
  readonly points?: readonly OperandPoint[]
  readonly arcAttrs?: ArcOperands
}

export interface ShapePath {
  readonly path: readonly PathCommand[]
  readonly stroke: boolean
  readonly fill: PathFill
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
export interface ShapeDefinition {
  readonly name: string
  getAdjustValueNames(): string[]
  getDefaultAdjustValues(): Record<string, number>
  updateShapeGuides(data: GeometryData): void
  getPaths(data: GeometryData): ShapePath[]
  getConnections(): ConnectionSite[]
  /** Undefined: texts take the whole box. */
  getTextRect(data: GeometryData): TextRect | undefined
}

/** Throws when the definition can't be read. */
export function compileShapeDefinition(
  name: string,
  definition: GeometryDefinition,
): ShapeDefinition {
  const { adjustValueList = [], shapeGuideList = [], connectionList = [], rect } = definition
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
  const textRect = rect && {
    l: compileGuideOperand(rect.l),
    t: compileGuideOperand(rect.t),
    r: compileGuideOperand(rect.r),
    b: compileGuideOperand(rect.b),
  }
  const paths = (definition.pathList ?? []).map(compilePath)

  return {
    name,
    getAdjustValueNames: () => defaults.map(([name]) => name),
    getDefaultAdjustValues: () => createGuideData(Object.fromEntries(defaults)),
    updateShapeGuides(data) {
      for (const guide of guides) data[guide.name] = guide.value(data)
    },
    getPaths: data => paths.map(path => path(data)),
    getConnections: () => [...sites],
    getTextRect: data =>
      textRect && {
        l: textRect.l(data),
        t: textRect.t(data),
        r: textRect.r(data),
        b: textRect.b(data),
      },
  }
}

export function compilePoint(point: OperandPoint): (data: GeometryData) => Point {
  const x = compileGuideOperand(point.x)
  const y = compileGuideOperand(point.y)
  return data => ({ x: x(data), y: y(data) })
}

function compilePath(definition: PathDefinition): (data: GeometryData) => ShapePath {
  const { stroke = true, fill = 'norm', w = 0, h = 0 } = definition
  const space = { w, h }
  const builders = definition.paths.map(command => compileCommand(command, space))
  return data => {
    const path: PathCommand[] = []
    let current: Point = { x: 0, y: 0 }
    for (const build of builders) {
      for (const command of build(data, current)) {
        path.push(command)
        if (command.action !== 'Z') current = toPathSpace(command, data, space)
      }
    }
    return { path, stroke, fill }
  }
}

const drawNothing: CommandBuilder = () => []

/** An unknown command, or a curve with the wrong number of points, is left out of the path. */
function compileCommand(command: CommandDefinition, space: PathSpace): CommandBuilder {
  const curve = (action: 'Q' | 'C', suffixes: readonly string[]) => {
    const points = needed(command, 'points')
    if (points.length !== suffixes.length) return drawNothing
    return buildPointCommand(action, points, suffixes, space)
  }
  switch (command.action) {
    case 'moveTo':
      return buildPointCommand('M', [needed(command, 'point')], [''], space)
    case 'lnTo':
      return buildPointCommand('L', [needed(command, 'point')], [''], space)
    case 'quadBezTo':
      return curve('Q', ['1', ''])
    case 'cubicBezTo':
      return curve('C', ['1', '2', ''])
    case 'arcTo':
      return buildArcCommand(needed(command, 'arcAttrs'), space)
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
