import { days1904 } from '#common/days.ts'
import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import { joinLines } from '#common/text/join-lines.ts'
import { sheetLimits } from '#sheet/model/cells/sheet-limits.ts'
import { readFlag } from '../../drawing/read-values.ts'
import type { CellPicture } from '../drawings/cell-pictures.ts'
import type { FormulaContext } from '../formulas/formula-context.ts'
import type { RowJson } from '../sheet-json.ts'
import type { CellStyles } from '../styles/cell-styles.ts'
import { withTick } from '../styles/check-box.ts'
import {
  type CellContent,
  type CellEntry,
  emptyText,
  looksLikeFormula,
  plainDateFormat,
  readValue,
  type ValueSource,
} from './cell-values.ts'
import { FormulasOfCells } from './formulas-of-cells.ts'
import type { RichValue, RichValues } from './rich-values.ts'
import { RowHeight } from './row-height.ts'
import type { CellVisitor, StoredCell, Tag } from './scan-cells.ts'
import type { SettledCell } from './settled-cell.ts'
import type { SourceFormula } from './source-formula.ts'
import { keepResult } from './stored-results.ts'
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

const zero = '0'.charCodeAt(0)
const letterA = 'A'.charCodeAt(0)

export type CellTable = Record<number, Record<number, CellEntry>>

/** What the cells of a workbook's sheets share. */
export interface CellSource extends ValueSource {
  readonly styles: CellStyles
  readonly formulas: FormulaContext
  /** Days are counted from 1904 on. */
  readonly from1904: boolean
  /** The engine computes every formula, as a workbook that is changed needs it. Else results are shown. */
  readonly computesAll: boolean
  /** pt of the workbook's first font, which the usual row height is mostly made for */
  readonly usualFontSize: number
  readonly richValues: RichValues
}

/** What cells need to know of their sheet. */
export interface SheetLook {
  readonly name: string
  readonly rowHeight?: number | undefined
  readonly isRowHeightFixed?: boolean
  readonly hidesZeros?: boolean
  /** Line breaks are seen also in cells that don't wrap. */
  readonly writerShowsBreaks?: boolean
}

/** The budget is asked for so many cells together. */
const countedAtOnce = 4096

/** Takes in the rows and cells of one sheet as they come. */
export class CellReader implements CellVisitor {
  readonly cells: CellTable = {}
  readonly rows: Record<number, RowJson> = {}
  /** Counts, not indexes. */
  rowCount = 0
  colCount = 0
  /** The cells that show the stored results of formulas. */
  readonly settled: SettledCell[] = []
  readonly pictures: CellPicture[] = []

  readonly #source: CellSource
  readonly #formulas: FormulasOfCells
  readonly #hidesZeros: boolean
  #row = -1
  #col = -1
  #line: Record<number, CellEntry> = {}
  /** Whether `#line` is in the table, which rows without cells stay out of. */
  #hasCells = false
  /** cells so far */
  #count = 0
  readonly #height: RowHeight
  /** The cells of the row that have line breaks, but don't wrap. */
  #broken: CellEntry[] = []
  /** Hears of each number that a cell shows, also as the stored result of a formula. */
  readonly #onNumber: ((row: number, col: number, value: number) => void) | undefined

  constructor(
    source: CellSource,
    {
      name,
      rowHeight,
      isRowHeightFixed = false,
      hidesZeros = false,
      writerShowsBreaks = false,
    }: SheetLook,
    onNumber?: (row: number, col: number, value: number) => void,
  ) {
    this.#source = source
    this.#formulas = new FormulasOfCells(name, source.formulas)
    this.#hidesZeros = hidesZeros
    this.#height = new RowHeight({
      height: rowHeight,
      isFixed: isRowHeightFixed,
      fontSize: source.usualFontSize,
      writerShowsBreaks,
    })
    this.#onNumber = onNumber
  }

  startRow(tag: Tag): void {
    const number = Number(tag.attribute('r'))
    this.#row = number >= 1 && number <= sheetLimits.rows ? number - 1 : this.#row + 1
    this.#col = -1
    this.#startLine()
    this.#formulas.startRow(this.#row)
    const row = this.#readRow(tag)
    if (row) {
      this.rows[this.#row] = row
      this.rowCount = Math.max(this.rowCount, this.#row + 1)
    }
    this.#height.startRow(tag)
  }

  endRow(): void {
    if (this.#broken.length > 0) this.#joinLines()
    const h = this.#height.px
    if (h) this.rows[this.#row] = { ...this.rows[this.#row], h }
  }

  /** Most programs show texts that don't wrap in one line, also those with line breaks. */
  #joinLines(): void {
    if (!this.#height.showsBreaks) {
      for (const entry of this.#broken) entry.v = joinLines(String(entry.v))
    }
    this.#broken = []
  }

  #readRow(tag: Tag): RowJson | undefined {
    const isOn = (name: string) => readFlag(tag.attribute(name))
    const level = Number(tag.attribute('outlineLevel'))
    const row: RowJson = {
      ...((isOn('hidden') || Number(tag.attribute('ht') ?? 1) === 0) && { hidden: true }),
      ...(isOn('customFormat') && { s: this.#source.styles.idOf(tag.attribute('s')) }),
      ...(level > 0 && { outlineLevel: level }),
      ...(isOn('collapsed') && { collapse: true }),
    }
    return Object.keys(row).length ? row : undefined
  }

  cell(stored: StoredCell): void {
    if (++this.#count % countedAtOnce === 0) this.#source.budget.addElements(countedAtOnce)
    this.#place(stored.ref)
    if (this.#row >= sheetLimits.rows || this.#col >= sheetLimits.cols) return
    const entry = this.#readEntry(stored)
    if (entry.v !== undefined || stored.formula) {
      const format = this.#source.styles.formatOf(entry.s)
      this.#height.addCell(format, entry.v ?? '')
      const isText = typeof entry.v === 'string' && !this.#source.computesAll
      if (isText && !format.alignment.w && String(entry.v).includes('\n')) this.#broken.push(entry)
    }
    if (!this.#hasCells) {
      this.#hasCells = true
      this.cells[this.#row] = this.#line
      this.rowCount = Math.max(this.rowCount, this.#row + 1)
    }
    // Results that count days from 1904 would have to be converted first.
    if (this.#source.computesAll && !this.#source.from1904) keepResult(entry, stored, this.#source)
    this.#line[this.#col] = entry
    this.colCount = Math.max(this.colCount, this.#col + 1)
    const number = this.#onNumber && storedNumber(stored)
    if (number !== undefined) this.#onNumber?.(this.#row, this.#col, number)
  }

  /** Reads a label such as "B3". */
  #place(ref: string | undefined): void {
    this.#col++
    if (!ref) return
    let row = 0
    let col = 0
    for (let at = 0; at < ref.length; at++) {
      const code = ref.charCodeAt(at)
      // The lower five bits of a letter are its place in the alphabet, whatever its case.
      if (code >= letterA) col = col * 26 + (code & 31)
      else if (code >= zero) row = row * 10 + code - zero
    }
    if (col > 0) this.#col = col - 1
    // A cell that names another row than the one it stands in.
    if (row > 0 && row - 1 !== this.#row) {
      this.#row = row - 1
      this.#startLine()
    }
  }

  #startLine(): void {
    const known = this.cells[this.#row]
    this.#line = known ?? {}
    this.#hasCells = known !== undefined
  }

  #readEntry(cell: StoredCell): CellEntry {
    const rich = this.#findRichValue(cell)
    const stored = rich ? withRichValue(cell, rich) : cell
    const s = this.#styleOf(stored, rich?.numberFormat ?? plainDateFormat(stored))
    if (rich?.picture) {
      this.pictures.push({ row: this.#row, col: this.#col, part: rich.picture })
      return { s }
    }
    const block = this.#formulas.findBlock(this.#row, this.#col)
    if (block) {
      block.addResult(this.#row, this.#col, stored.value)
      return { s }
    }
    const formula = stored.formula && this.#formulas.read(stored.formula, this.#row, this.#col)
    if (formula && this.#source.computesAll) {
      const entry = this.#readComputed(stored, formula, s)
      if (entry) return entry
    }
    const entry = this.#readPlain(stored, s)
    if (formula && !this.#source.computesAll) this.#addSettled(stored, formula, entry)
    return entry
  }

  #findRichValue({ richValue, formula }: StoredCell): RichValue | undefined {
    const { byNumber, pictures } = this.#source.richValues
    if (richValue) return byNumber.get(richValue)
    const name = pictures.size > 0 && pictureCall.exec(formula?.text ?? '')?.[1]
    return name ? { picture: pictures.get(name) } : undefined
  }

  /** Undefined where the stored result must do. */
  #readComputed(stored: StoredCell, formula: SourceFormula, s: number): CellEntry | undefined {
    const text = formula.write(this.#row, this.#col)
    if (text === undefined) return undefined
    const entry = { s: withOwnFormat(this.#source.styles, s), v: `=${text}` }
    this.#formulas.addBlock(formula, entry, stored.value)
    return entry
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

  #addSettled(stored: StoredCell, formula: SourceFormula, entry: CellEntry): void {
    this.settled.push({
      row: this.#row,
      col: this.#col,
      entry,
      formula,
      hasResult: entry.v !== undefined,
      isZero: storedNumber(stored) === 0,
      isError: stored.type === 'e',
    })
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

/** The number that a cell holds; undefined for any other value. */
function storedNumber({ type = 'n', value }: StoredCell): number | undefined {
  if (type !== 'n' || !value?.trim()) return undefined
  const number = Number(value)
  return Number.isNaN(number) ? undefined : number
}
