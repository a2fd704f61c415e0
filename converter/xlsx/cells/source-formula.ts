import type { BlockSize } from '#sheet/model/workbook/snapshot.ts'
import { CopiedReferences } from '#sheet/syntax/copied-references.ts'
import { getFormulaRanges } from '#sheet/syntax/formula-ranges.ts'
import { type FormulaRef, NameRef } from '#sheet/syntax/references.ts'
import type { Area } from '../area.ts'
import { anyBlock, oneCell } from '../formulas/fit-block.ts'
import type { FormulaContext, FormulaPlace, SpillingFormula } from '../formulas/formula-context.ts'
import { FormulaTemplate } from '../formulas/formula-template.ts'

/** A formula as the file has it. Cells may share it, or be filled by it together. */
export class SourceFormula implements SpillingFormula {
  readonly text: string
  /** The cells that an array formula fills. */
  readonly block: Area | undefined
  /** How many cells an array formula fills; undefined for any other. */
  readonly size: BlockSize | undefined
  /** The block is only as large as its last result. */
  readonly spills: boolean
  readonly #home: FormulaPlace
  readonly #context: FormulaContext
  #template: { readonly value: FormulaTemplate | undefined } | undefined
  /** For the cells that share the formula: its text is read once for them. */
  #references: CopiedReferences | undefined

  constructor(
    text: string,
    home: FormulaPlace,
    context: FormulaContext,
    array?: { readonly block: Area | undefined; readonly spills: boolean },
  ) {
    this.text = text
    this.#home = home
    this.#context = context
    this.block = array?.block
    this.size = array && sizeOf(array.block)
    this.spills = array?.spills ?? false
  }

  /**
   * As the engine reads it in this cell, without "=". Undefined where the stored result must do. `lost` is as in
   * `FormulaTemplate.write`.
   */
  write(row: number, col: number, lost?: string): string | undefined {
    return this.#readTemplate()?.write(row, col, lost)
  }

  /** For the cell that the text is written for. */
  writeHome(): string | undefined {
    return this.write(this.#home.row, this.#home.col)
  }

  #readTemplate(): FormulaTemplate | undefined {
    if (this.#template) return this.#template.value
    // A formula that names its own cell comes here again while it is read.
    this.#template = { value: undefined }
    const block = this.spills ? anyBlock : this.size
    const value = FormulaTemplate.read(this.text, this.#home, this.#context, block)
    this.#template = { value }
    return value
  }

  /** What the formula reads in this cell. Undefined where the stored result must do. */
  listReferences(row: number, col: number): readonly FormulaRef[] | undefined {
    const distance = { row: row - this.#home.row, col: col - this.#home.col }
    const isHome = distance.row === 0 && distance.col === 0
    if (!mayNameMore(this.text)) {
      if (isHome) return getFormulaRanges(this.text)
      this.#references ??= new CopiedReferences(this.text)
      const found = this.#references.at(distance)
      // A name may mean other cells in each cell.
      if (!found.some(one => one instanceof NameRef)) return found
    }
    const text = this.write(row, col)
    return text === undefined ? undefined : getFormulaRanges(text)
  }
}

function sizeOf(block: Area | undefined): BlockSize {
  if (!block) return oneCell
  return { height: block.bottom - block.top + 1, width: block.right - block.left + 1 }
}

/** Whether columns of tables may be in it, or the same cells of several sheets. */
function mayNameMore(text: string): boolean {
  return text.includes('[') || (text.includes('!') && text.includes(':'))
}
