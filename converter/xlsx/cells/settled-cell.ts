import type { CellEntry } from './cell-values.ts'
import type { SourceFormula } from './source-formula.ts'

/** A cell that shows the stored result of its formula, as long as nothing speaks against it. */
export interface SettledCell {
  readonly row: number
  readonly col: number
  readonly entry: CellEntry
  readonly formula: SourceFormula
  readonly hasResult: boolean
  /** The result is 0, which some programs store in place of any. */
  readonly isZero: boolean
  /** The formula gave an error. Without a result, the file doesn't say which. */
  readonly isError: boolean
}
