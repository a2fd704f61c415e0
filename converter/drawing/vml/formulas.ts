import type { Size } from '#common/size.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { emuFromPx } from '../units.ts'
import { fixedUnit } from './read-vml-values.ts'

type Operator = (x: number, y: number, z: number) => number

/** Formulas have angles in 65536ths of a degree. */
const toRadians = (angle: number) => (angle / fixedUnit / 180) * Math.PI
const toAngle = (radians: number) => (radians / Math.PI) * 180 * fixedUnit

const operators: ReadonlyMap<string, Operator> = new Map<string, Operator>([
  ['val', x => x],
  ['sum', (x, y, z) => x + y - z],
  ['prod', (x, y, z) => (x * y) / (z || 1)],
  ['mid', (x, y) => (x + y) / 2],
  ['abs', x => Math.abs(x)],
  ['min', (x, y) => Math.min(x, y)],
  ['max', (x, y) => Math.max(x, y)],
  ['if', (x, y, z) => (x > 0 ? y : z)],
  // The length of a vector, in spite of its name
  ['mod', (x, y, z) => Math.hypot(x, y, z)],
  ['atan2', (x, y) => toAngle(Math.atan2(y, x))],
  ['sin', (x, y) => x * Math.sin(toRadians(y))],
  ['cos', (x, y) => x * Math.cos(toRadians(y))],
  ['tan', (x, y) => x * Math.tan(toRadians(y))],
  ['cosatan2', (x, y, z) => x * Math.cos(Math.atan2(z, y))],
  ['sinatan2', (x, y, z) => x * Math.sin(Math.atan2(z, y))],
  ['sqrt', x => Math.sqrt(Math.max(0, x))],
  // y and z are whole degrees
  ['sumangle', (x, y, z) => x + (y - z) * fixedUnit],
  ['ellipse', (x, y, z) => z * Math.sqrt(Math.max(0, 1 - (x / (y || 1)) ** 2))],
])

/** 0 for a formula that isn't known, or without a result. */
export function evaluateFormula(name: string, x: number, y: number, z: number): number {
  const value = operators.get(name)?.(x, y, z) ?? 0
  return Number.isFinite(value) ? value : 0
}

/** What formulas know of the shape by name. */
export interface FormulaShape {
  /** of its outline's own coordinates */
  readonly space: Size
  /** px */
  readonly size: Size
  /** px; 0 without a line */
  readonly lineWidth: number
}

const namedValues = ({ space, size, lineWidth }: FormulaShape): ReadonlyMap<string, number> =>
  new Map([
    ['width', space.width],
    ['height', space.height],
    ['xcenter', space.width / 2],
    ['ycenter', space.height / 2],
    ['linedrawn', lineWidth > 0 ? 1 : 0],
    ['pixellinewidth', lineWidth],
    ['pixelwidth', size.width],
    ['pixelheight', size.height],
    ['emuwidth', emuFromPx(size.width)],
    ['emuheight', emuFromPx(size.height)],
    ['emuwidth2', emuFromPx(size.width / 2)],
    ['emuheight2', emuFromPx(size.height / 2)],
  ])

/** Gives the value of what an outline refers to: "#0" for an adjust value, "@0" for a formula. */
export function readFormulas(
  shape: XmlElement | undefined,
  adjustValues: readonly number[],
  of: FormulaShape,
): (reference: string) => number {
  const results: number[] = []
  const named = namedValues(of)
  const resolve = (text = '0'): number => {
    const index = Number(text.slice(1))
    if (text.startsWith('#')) return adjustValues[index] ?? 0
    if (text.startsWith('@')) return results[index] ?? 0
    return named.get(text.toLowerCase()) ?? (Number(text) || 0)
  }
  const formulas = childrenNamed(childElement(shape, 'v:formulas'), 'v:f')
  for (const { attributes } of formulas) {
    const [name = '', x, y, z] = (attributes.eqn ?? '').trim().split(/\s+/)
    results.push(evaluateFormula(name.toLowerCase(), resolve(x), resolve(y), resolve(z)))
  }
  return resolve
}
