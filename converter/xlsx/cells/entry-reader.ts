import { days1904 } from '#common/days.ts'
import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import type { CellPicture } from '../drawings/cell-pictures.ts'
import type { FormulaContext } from '../formulas/formula-context.ts'
import type { CellStyles } from '../styles/cell-styles.ts'
import { withTick } from '../styles/check-box.ts'
import {
  type CellContent,
  type CellEntry,
  emptyText,
  looksLikeFormula,
  plainDateFormat,
  readValue,
  storedNumber,
  type ValueSource,
} from './cell-values.ts'
import { FormulasOfCells } from './formulas-of-cells.ts'
import type { RichValue, RichValues } from './rich-values.ts'
import type { StoredCell } from './scan-cells.ts'
import type { SettledCell } from './settled-cell.ts'
import {
  centered,
  inOneLine,
  quoted,
  shownAs,
  unquoted,
  withOwnFormat,
  withoutZero,
} from './style-by-value.ts'

/** How a formula puts a picture of the workbook into its cell. */
const pictureCall = /\bDISPIMG\s*\(\s*"([^"]*)"/i

/** What the cells of a workbook's sheets share. */
export interface CellSource extends ValueSource {
  readonly styles: CellStyles
  readonly formulas: FormulaContext
  /** Days are counted from 1904 on. */
  readonly from1904: boolean
  /** The engine computes every formula, as a workbook that is changed mostly needs it. Else results are shown. */
  readonly computesAll: boolean
  /** The workbook is going to be changed: its texts stay as they are stored. */
  readonly isEditable: boolean
  /** pt of the workbook's first font, which the usual row height is mostly made for */
  readonly usualFontSize: number
  readonly richValues: RichValues
}

/** Makes entries of the cells of a sheet: what each shows, and in which style. Cells come in the order of the file. */
export class EntryReader {
  /** The cells that show the stored results of formulas. */
  readonly settled: SettledCell[] = []
  readonly pictures: CellPicture[] = []

  readonly #source: CellSource
  readonly #formulas: FormulasOfCells
  readonly #hidesZeros: boolean

  constructor(
    source: CellSource,
    { name, hidesZeros }: { readonly name: string; readonly hidesZeros: boolean },
  ) {
    this.#source = source
    this.#formulas = new FormulasOfCells(name, source.formulas)
    this.#hidesZeros = hidesZeros
  }

  startRow(row: number): void {
    this.#formulas.startRow(row)
  }

  read(cell: StoredCell, row: number, col: number): CellEntry {
    const rich = this.#findRichValue(cell)
    const stored = rich ? withRichValue(cell, rich) : cell
    const s = this.#styleOf(stored, rich?.numberFormat ?? plainDateFormat(stored))
    if (rich?.picture) {
      this.pictures.push({ row, col, part: rich.picture })
      return { s }
    }
    const block = this.#formulas.findBlock(row, col)
    if (block) {
      block.addResult(row, col, stored.value)
      return { s }
    }
    const formula = stored.formula && this.#formulas.read(stored.formula, row, col)
    if (!formula) return this.#readPlain(stored, s)
    if (!this.#source.computesAll) {
      const entry = this.#readPlain(stored, s)
      this.settled.push({ row, col, entry, formula, ...resultOf(stored, entry) })
      return entry
    }
    const text = formula.write(row, col)
    // Where the engine can't compute it, the stored result must do.
    if (text === undefined) return this.#readPlain(stored, s)
    const entry = { s: withOwnFormat(this.#source.styles, s), v: `=${text}` }
    this.#formulas.addBlock(formula, entry, stored.value)
    return entry
  }

  #findRichValue({ richValue, formula }: StoredCell): RichValue | undefined {
    const { byNumber, pictures } = this.#source.richValues
    if (richValue) return byNumber.get(richValue)
    const name = pictures.size > 0 && pictureCall.exec(formula?.text ?? '')?.[1]
    return name ? { picture: pictures.get(name) } : undefined
  }

  #readPlain(stored: StoredCell, s: number): CellEntry {
    const { styles } = this.#source
    const value = readValue(stored, this.#source)
    if (value === undefined || value === '') {
      const isResult = stored.type === 'str' && stored.formula && !this.#source.computesAll
      return isResult ? { s: unquoted(styles, s), v: emptyText, r: '' } : { s }
    }
    if (stored.type === 'e') return { s: centered(styles, s), v: value }
    if (value === true) return { s: withTick(styles, s), v: value }
    if (looksLikeFormula(value)) return { s: quoted(styles, s), v: value }
    const isFrom1904 = this.#source.from1904 && stored.type !== 'd'
    return { s, v: isFrom1904 ? this.#countFrom1900(value, s) : value }
  }

  #styleOf(stored: StoredCell, numberFormat?: string): number {
    const { styles } = this.#source
    const { style, value, formula } = stored
    const number = storedNumber(stored)
    const own = styles.idOf(style)
    const shown = numberFormat ? shownAs(styles, own, numberFormat) : own
    const mayBeZero = number === 0 || (formula && !value)
    const id = this.#hidesZeros && mayBeZero ? withoutZero(styles, shown) : shown
    // Where a formula has no result or 0, it may give a text.
    const isNumber = number !== undefined && !(formula && number === 0)
    return isNumber ? inOneLine(styles, id) : id
  }

  #countFrom1900(value: CellContent, style: number): CellContent {
    if (typeof value !== 'number') return value
    const { numberFormat } = this.#source.styles.formatOf(style)
    const hasDay =
      numberFormat &&
      NumberFormatter.isDateTime(numberFormat) &&
      !NumberFormatter.isTime(numberFormat)
    return hasDay ? value + days1904 : value
  }
}

/** Only an error stands for a value that older programs don't know. */
function withRichValue(cell: StoredCell, { text, error }: RichValue): StoredCell {
  if (cell.type !== 'e') return cell
  return text ? { ...cell, type: 'str', value: text } : { ...cell, value: error ?? cell.value }
}

function resultOf(
  stored: StoredCell,
  { v }: CellEntry,
): Pick<SettledCell, 'hasResult' | 'isZero' | 'isError'> {
  return {
    hasResult: v !== undefined,
    isZero: storedNumber(stored) === 0,
    isError: stored.type === 'e',
  }
}
