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
} from '#office/drawing/geometry/shape-definition.ts'
import { emuPerPx, pxFromEmu } from '../units.ts'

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
  const w = width * emuPerPx
  const h = height * emuPerPx
  const data = createGuideData({ l: 0, t: 0, r: w, b: h, w, h })
  for (const formula of definition.adjustValueList ?? []) {
    const { name } = formula
    const given = Object.hasOwn(adjustValues, name) ? adjustValues[name] : undefined
    setGuide(data, formula, given)
  }
  for (const formula of definition.shapeGuideList ?? []) setGuide(data, formula)

  const value = (operand: GuideOperand) => finite(compileGuideOperand(operand)(data))
  const point = ({ x, y }: OperandPoint) => ({ x: value(x), y: value(y) })
  const command = ({ action, point: one, points, arcAttrs }: CommandDefinition) => ({
    action,
    ...(one && { point: point(one) }),
    ...(points && { points: points.map(point) }),
    ...(arcAttrs && {
      arcAttrs: {
        wR: value(arcAttrs.wR),
        hR: value(arcAttrs.hR),
        stAng: value(arcAttrs.stAng),
        swAng: value(arcAttrs.swAng),
      },
    }),
  })
  const path = ({ stroke, fill, ...own }: PathDefinition): PathDefinition => ({
    // A space of 0 would mean the box's own px.
    w: own.w || Math.round(w) || 1,
    h: own.h || Math.round(h) || 1,
    stroke: stroke ?? true,
    fill: fill ?? 'norm',
    paths: own.paths.map(command),
  })
  const px = (operand: GuideOperand) => pxFromEmu(value(operand))
  const { rect } = definition
  return {
    pathList: definition.pathList?.map(path) ?? [],
    ...(rect && { rect: { l: px(rect.l), t: px(rect.t), r: px(rect.r), b: px(rect.b) } }),
    connectionList: (definition.connectionList ?? []).map(({ ang, pos }) => ({
      ang: value(ang),
      pos: { x: px(pos.x), y: px(pos.y) },
    })),
  }
}

function setGuide(data: GeometryData, { name, fmla }: NamedFormula, given?: number): void {
  if (builtinGuides.has(name)) return
  data[name] = given ?? signedAngle(fmla, finite(compileGuideFormula(fmla)(data)))
}

const halfTurn = 10_800_000

/** Files count angles below the x axis from 0 downwards, which tells how far an arc sweeps. */
function signedAngle(formula: string, value: number): number {
  return value > halfTurn && /^\s*at2\b/.test(formula) ? value - 2 * halfTurn : value
}

/** To a thousandth: files hold thousands of points, and nobody sees more. */
const finite = (value: number) => (Number.isFinite(value) ? Math.round(value * 1000) / 1000 : 0)
