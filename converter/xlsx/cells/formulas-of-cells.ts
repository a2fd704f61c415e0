import { coordToLabel } from '#sheet/syntax/coord-labels.ts'
import { type Area, isInside, readArea } from '../area.ts'
import type { FormulaContext } from '../formulas/formula-context.ts'
import type { CellEntry } from './cell-values.ts'
import { FilledBlock } from './filled-block.ts'
import type { StoredFormula } from './scan-cells.ts'
import { SourceFormula } from './source-formula.ts'

/** Blocks that reach into one row; more come from damaged files. */
const mostFilled = 1000

/** The formulas of one sheet as its cells come, with those that several cells share or are filled by. */
export class FormulasOfCells {
  readonly #sheetName: string
  readonly #context: FormulaContext
  /** by their numbers */
  readonly #shared = new Map<string, SourceFormula>()
  /** Blocks that one formula fills and that reach into this row or those below it. */
  #filled: FilledBlock[] = []

  constructor(sheetName: string, context: FormulaContext) {
    this.#sheetName = sheetName
    this.#context = context
  }

  startRow(row: number): void {
    if (this.#filled.length === 0) return
    this.#filled = this.#filled.filter(({ area }) => area.bottom >= row)
  }

  /** Undefined for one that nobody could compute. */
  read(stored: StoredFormula, row: number, col: number): SourceFormula | undefined {
    const { type, shared, text, ref, spills } = stored
    if (type === 'dataTable') return undefined
    if (type === 'shared' && shared !== undefined && !text) return this.#shared.get(shared)
    if (!text || (type === 'array' && this.#filled.length >= mostFilled)) return undefined
    const home = { sheetName: this.#sheetName, row, col }
    const array = type === 'array' ? { block: readBlock(ref), spills } : undefined
    const formula = new SourceFormula(text, home, this.#context, array)
    if (type === 'shared' && shared !== undefined) this.#shared.set(shared, formula)
    if (formula.spills) {
      this.#context.spills.set(`${this.#sheetName}!${coordToLabel({ row, col })}`, formula)
    }
    return formula
  }

  /** Notes the cells that the formula fills from now on. `result` is what it gave in the first of them. */
  addBlock({ block, spills }: SourceFormula, entry: CellEntry, result: string | undefined): void {
    // One that spills has filled its block itself: no result is to be repeated there.
    if (block) this.#filled.push(new FilledBlock(block, entry, spills ? undefined : result))
  }

  /** The block that fills this cell. */
  findBlock(row: number, col: number): FilledBlock | undefined {
    if (this.#filled.length === 0) return undefined
    return this.#filled.find(({ area }) => isInside(area, row, col))
  }
}

/** Undefined for a single cell. */
function readBlock(ref: string | undefined): Area | undefined {
  const area = readArea(ref)
  const isCell = !area || (area.top === area.bottom && area.left === area.right)
  return isCell ? undefined : area
}
