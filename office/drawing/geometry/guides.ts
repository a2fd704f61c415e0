import { positiveAtan2 } from './ellipse-arc.ts'

/**
 * The numbers of one shape by name: its box (`l`, `t`, `r`, `b`, `w`, `h`, with `l` and `t` 0), its
 * adjust values and the guides worked out from them. Lengths are in the box's units, fractions in
 * 1/100000, angles in 1/60000 degree, clockwise.
 *
 * Names come from files, so the record has no prototype: build it with `createGuideData`.
 */
export type GeometryData = Record<string, number>

/** A value of the shape, worked out from its data. */
export type Guide = (data: GeometryData) => number

/** A constant, or the name of a built-in guide, an adjust value or a guide. */
export type GuideOperand = number | string

/** One degree, in the unit of a shape's angles. */
export const degree = 60000
export const halfTurn = 180 * degree
export const wholeTurn = 360 * degree

/** All of a length, in the unit of a shape's fractions. */
export const whole = 100000

export function createGuideData(values: Readonly<Record<string, number>>): GeometryData {
  return Object.assign(Object.create(null), values)
}

export function angleToDegrees(angle: number): number {
  return angle / degree
}

export function angleToRadians(angle: number): number {
  return (angle * Math.PI) / halfTurn
}

const shortSide: Guide = data => Math.min(data.w!, data.h!)

const partsOf = (prefix: string, length: Guide, divisors: readonly number[]) =>
  divisors.map((divisor): [string, Guide] => [prefix + divisor, data => length(data) / divisor])

/**
 * Names that every shape knows, such as `wd2` for half its width, `hc` for its horizontal centre, `ssd8` for an eighth of its
 * shorter side and `3cd4` for three quarters of a circle. No guide of a shape can take their place.
 */
export const builtinGuides: ReadonlyMap<string, Guide> = new Map<string, Guide>([
  ...['l', 't', 'r', 'b', 'w', 'h'].map((side): [string, Guide] => [side, data => data[side]!]),
  ['hc', data => (data.l! + data.r!) / 2],
  ['vc', data => (data.t! + data.b!) / 2],
  ['ss', shortSide],
  ['ls', data => Math.max(data.w!, data.h!)],
  ...partsOf('wd', data => data.w!, [2, 3, 4, 5, 6, 8, 10, 12, 32]),
  ...partsOf('hd', data => data.h!, [2, 3, 4, 5, 6, 8, 10]),
  ...partsOf('ssd', shortSide, [2, 4, 6, 8, 16, 32]),
  ['cd8', () => wholeTurn / 8],
  ['cd4', () => wholeTurn / 4],
  ['3cd8', () => (3 * wholeTurn) / 8],
  ['cd2', () => halfTurn],
  ['5cd8', () => (5 * wholeTurn) / 8],
  ['3cd4', () => (3 * wholeTurn) / 4],
  ['7cd8', () => (7 * wholeTurn) / 8],
])

/** A name that nothing sets counts as 0. */
export function compileGuideOperand(operand: GuideOperand): Guide {
  if (typeof operand === 'number') return () => operand
  return builtinGuides.get(operand) ?? (data => data[operand] ?? 0)
}

/** The operators of guide formulas. Operands that a formula leaves out are 0. */
const operators: ReadonlyMap<string, (x: number, y: number, z: number) => number> = new Map([
  // Not x · (y / z), which rounds differently.
  ['*/', (x, y, z) => (x * y) / z],
  ['+-', (x, y, z) => x + y - z],
  ['+/', (x, y, z) => (x + y) / z],
  ['?:', (x, y, z) => (x > 0 ? y : z)],
  ['abs', x => Math.abs(x)],
  ['at2', (x, y) => (halfTurn * positiveAtan2(x, y)) / Math.PI],
  ['cat2', (x, y, z) => x * Math.cos(positiveAtan2(y, z))],
  ['sat2', (x, y, z) => x * Math.sin(positiveAtan2(y, z))],
  ['cos', (x, y) => x * Math.cos(angleToRadians(y))],
  ['sin', (x, y) => x * Math.sin(angleToRadians(y))],
  ['tan', (x, y) => x * Math.tan(angleToRadians(y))],
  ['max', (x, y) => Math.max(x, y)],
  ['min', (x, y) => Math.min(x, y)],
  ['mod', (x, y, z) => Math.sqrt(x * x + y * y + z * z)],
  // Where the bounds cross, the lower one wins.
  ['pin', (x, y, z) => Math.max(x, Math.min(y, z))],
  ['sqrt', x => Math.sqrt(x)],
  ['val', x => x],
])

/** Compiles a formula: an operator and up to three operands, such as "+- r 0 x1". */
export function compileGuideFormula(formula: string): Guide {
  const [name = '', ...operands] = formula.trim().split(/\s+/)
  const operator = operators.get(name)
  if (!operator) throw new Error(`Unknown operator "${name}" in the guide formula "${formula}"`)
  const [x, y, z] = [0, 1, 2].map(index => {
    const text = operands[index] ?? 0
    return compileGuideOperand(Number.isNaN(Number(text)) ? text : Number(text))
  }) as [Guide, Guide, Guide]
  return data => operator(x(data), y(data), z(data))
}
