import type { BlockSize } from '#sheet/model/workbook/snapshot.ts'
import { writeReference } from './cell-reference.ts'
import type { FormulaContext, FormulaPlace } from './formula-context.ts'
import { type Piece, readPieces } from './formula-pieces.ts'
import { UncomputableFormula } from './formula-tokens.ts'

/** A formula of the file, to be written for its cell and for those that share it. */
export class FormulaTemplate {
  readonly #pieces: readonly Piece[]
  readonly #home: FormulaPlace

  private constructor(pieces: readonly Piece[], home: FormulaPlace) {
    this.#pieces = pieces
    this.#home = home
  }

  /**
   * Undefined for a formula that the engine can't compute. `block` is what an array formula was entered
   * for: there, ranges are computed whole.
   */
  static read(
    formula: string,
    home: FormulaPlace,
    context: FormulaContext,
    block?: BlockSize,
  ): FormulaTemplate | undefined {
    try {
      return new FormulaTemplate(readPieces(formula, { home, context, block, depth: 0 }), home)
    } catch (error) {
      if (error instanceof UncomputableFormula) return undefined
      throw error
    }
  }

  /**
   * Without "=". `lost` stands for a range that has no single value for this cell; where it isn't given, the formula is
   * undefined there.
   */
  write(row: number, col: number, lost?: string): string | undefined {
    const distance = { down: row - this.#home.row, right: col - this.#home.col }
    let text = ''
    for (const piece of this.#pieces) {
      const written =
        typeof piece === 'string' ? piece : (writeReference(piece, distance, row, col) ?? lost)
      if (written === undefined) return undefined
      text += written
    }
    return text
  }
}
