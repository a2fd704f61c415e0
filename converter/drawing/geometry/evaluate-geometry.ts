import {
  builtinGuides,
  compileGuideFormula,
  compileGuideOperand,
  createGuideData,
  type GeometryData,
  type GuideOperand,
} from '#office/drawing/geometry/guides.ts'
import type { OperandPoint } from '#office/drawing/geometry/path-commands.ts'
import type {
  CommandDefinition,
  GeometryDefinition,
  NamedFormula,
  PathDefinition,
} from '#office/drawing/geometry/stored-outline.ts'
import { toThousandths } from '../../round.ts'
import { emuPerPx, pxFromEmu, wholeTurn } from '../units.ts'

type AdjustValues = Readonly<Record<string, number>>

/**
 * Works an outline out for one size, so that only numbers are left. Paths stay in their own coordinates
 * or in EMU, with the space that they fill; the text's place and the connection sites come in px.
 */
export function evaluateGeometry(
  definition: GeometryDefinition,
  /** px */
  width: number,
  height: number,
  adjustValues: AdjustValues = {},
): GeometryDefinition {
  const size = { w: width * emuPerPx, h: height * emuPerPx }
  const guides = workOutGuides(definition, size, adjustValues)
  const evaluate: Evaluate = operand => toShortNumber(compileGuideOperand(operand)(guides))
  const px: Evaluate = operand => pxFromEmu(evaluate(operand))
  const { pathList, rect, connectionList } = definition
  return {
    pathList: (pathList ?? []).map(path => evaluatePath(path, size, evaluate)),
    ...(rect && { rect: { l: px(rect.l), t: px(rect.t), r: px(rect.r), b: px(rect.b) } }),
    connectionList: (connectionList ?? []).map(({ ang, pos }) => ({
      ang: evaluate(ang),
      pos: evaluatePoint(pos, px),
    })),
  }
}

type Evaluate = (operand: GuideOperand) => number

/** in EMU */
interface Space {
  readonly w: number
  readonly h: number
}

function evaluatePath(
  { w, h, stroke, fill, paths }: PathDefinition,
  size: Space,
  evaluate: Evaluate,
): PathDefinition {
  return {
    // A space of 0 would mean the box's own px.
    w: w || Math.round(size.w) || 1,
    h: h || Math.round(size.h) || 1,
    stroke: stroke ?? true,
    fill: fill ?? 'norm',
    paths: paths.map(command => evaluateCommand(command, evaluate)),
  }
}

function evaluateCommand(
  { action, point, points, arcAttrs }: CommandDefinition,
  evaluate: Evaluate,
): CommandDefinition {
  return {
    action,
    ...(point && { point: evaluatePoint(point, evaluate) }),
    ...(points && { points: points.map(one => evaluatePoint(one, evaluate)) }),
    ...(arcAttrs && {
      arcAttrs: {
        wR: evaluate(arcAttrs.wR),
        hR: evaluate(arcAttrs.hR),
        stAng: evaluate(arcAttrs.stAng),
        swAng: evaluate(arcAttrs.swAng),
      },
    }),
  }
}

const evaluatePoint = ({ x, y }: OperandPoint, evaluate: Evaluate) => ({
  x: evaluate(x),
  y: evaluate(y),
})

/** The values of all names that the outline's formulas use. */
function workOutGuides(
  { adjustValueList, shapeGuideList }: GeometryDefinition,
  { w, h }: Space,
  adjustValues: AdjustValues,
): GeometryData {
  const guides = createGuideData({ l: 0, t: 0, r: w, b: h, w, h })
  for (const formula of adjustValueList ?? []) {
    const { name } = formula
    const given = Object.hasOwn(adjustValues, name) ? adjustValues[name] : undefined
    setGuide(guides, formula, given)
  }
  for (const formula of shapeGuideList ?? []) setGuide(guides, formula)
  return guides
}

function setGuide(data: GeometryData, { name, fmla }: NamedFormula, given?: number): void {
  if (builtinGuides.has(name)) return
  data[name] = given ?? signedAngle(fmla, toShortNumber(compileGuideFormula(fmla)(data)))
}

/**
 * The direction of a point (`at2`) is 0° to 360° for the engine, but -180° to 180° for office files: their formulas take the
 * difference of two directions for what an arc sweeps.
 */
function signedAngle(formula: string, value: number): number {
  return value > wholeTurn / 2 && /^\s*at2\b/.test(formula) ? value - wholeTurn : value
}

/** 0 for what has no value. */
const toShortNumber = (value: number) => (Number.isFinite(value) ? toThousandths(value) : 0)
