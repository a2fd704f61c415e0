import type { BinaryView } from '../container/binary-view.ts'
import { evaluateFormula } from '../drawing/vml/formulas.ts'
import { listHeadSize } from './number-list.ts'
import { option } from './option-numbers.ts'
import type { ShapeOptions } from './shape-options.ts'

/** by the number that files have for them */
const formulas = [
  'sum',
  'prod',
  'mid',
  'abs',
  'min',
  'max',
  'if',
  'mod',
  'atan2',
  'sin',
  'cos',
  'cosatan2',
  'sinatan2',
  'sqrt',
  'sumangle',
  'ellipse',
  'tan',
]

/** Bytes of a guide: its formula with flags, then three operands, in 16 bits each */
const entrySize = 8
const formulaMask = 0x1fff
/** The first operand refers to something. The next two bits say it of the others. */
const referenceFlag = 0x2000
/** An operand from here on is the result of the guide with that number. */
const firstResult = 0x400

/** Numbers that are too large for a formula are stored as this one. */
const cutNumber = 0x7fff

/** The lengths that an outline is made of, worked out one after the other. NaN for those that are lost. */
export function readGuides(options: ShapeOptions): readonly number[] {
  const list = options.data(option.pathGuides)
  const results: number[] = []
  // Some files have an empty list.
  if (!list || list.length < listHeadSize) return results
  const count = Math.min(list.u16(0), Math.floor((list.length - listHeadSize) / entrySize))
  for (let index = 0; index < count; index++) {
    const guide = list.part(listHeadSize + index * entrySize, entrySize)
    const operand = (at: number) => readOperand(guide, at, options, results)
    const [x, y, z] = [operand(0), operand(1), operand(2)] as const
    const isLost = [x, y, z].some(one => one === cutNumber || Number.isNaN(one))
    const formula = formulas[guide.u16(0) & formulaMask] ?? ''
    results.push(isLost ? Number.NaN : evaluateFormula(formula, x, y, z))
  }
  return results
}

/** A number, or that of a result or of an option of the shape. */
function readOperand(
  guide: BinaryView,
  at: number,
  options: ShapeOptions,
  results: readonly number[],
): number {
  const isReference = (guide.u16(0) & (referenceFlag << at)) !== 0
  if (!isReference) return guide.i16(2 + at * 2)
  const reference = guide.u16(2 + at * 2)
  if (reference >= firstResult) return results[reference - firstResult] ?? 0
  return options.number(reference) ?? 0
}
