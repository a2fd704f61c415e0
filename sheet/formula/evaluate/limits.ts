import { longestCellText } from '#common/longest-cell-text.ts'
import { sheetLimits } from '../../model/cells/sheet-limits.ts'

/*
 * How much a formula may ask for. Formulas come from files and share one thread with the page, so each
 * function that can build or repeat as much as its arguments say stays below these.
 */

/** An array may fill one whole column. */
const maxArrayCells = sheetLimits.rows
/** Turns by which a number comes nearer to its result: usual ones take some dozens. */
export const maxLoopTurns = 1_000_000

/** Formulas that wait for one another. Each takes some twenty calls of the stack. */
export const maxEvaluationDepth = 100

/** Calls in the arguments of calls that are evaluated late. Each takes some ten calls of the stack, which has room for twice as many. */
export const maxLazyDepth = 500

/**
 * As `maxLazyDepth`, for functions that a formula defines. It is lower: beyond `maxLazyDepth` an IF evaluates both
 * branches, so a function that calls itself in one of them would never come to an end.
 */
export const maxLambdaDepth = 400

export function fitsArray(height: number, width: number): boolean {
  return height * width <= maxArrayCells
}

export function fitsText(length: number): boolean {
  return length <= longestCellText
}
