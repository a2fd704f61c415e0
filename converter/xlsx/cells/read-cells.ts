import { NumberFormatter } from '#sheet/model/format/number-formatter.ts'
import { type Area, isInside, readArea } from '../area.ts'
import { type BlockSize, oneCell } from '../formulas/fit-block.ts'
import type { FormulaContext } from '../formulas/formula-context.ts'
import { FormulaTemplate } from '../formulas/formula-template.ts'
import type { RowJson } from '../sheet-json.ts'
import type { CellStyles } from '../styles/cell-styles.ts'
import {
  type CellContent,
  type CellEntry,
  looksLikeFormula,
  readValue,
  type ValueSource,
} from './cell-values.ts'
import { emptyAsZero } from './empty-results.ts'
import { FilledBlock } from './filled-block.ts'
import { RowHeight } from './row-height.ts'
import type { CellVisitor, StoredCell, StoredFormula, Tag } from './scan-cells.ts'
import { keepResult } from './stored-results.ts'

export type CellTable = Record<number, Record<number, CellEntry>>

/** What the cells of a workbook's sheets share. */
export interface CellSource extends ValueSource {
  readonly styles: CellStyles
  readonly formulas: FormulaContext
  /** Days are counted from 1904 on. */
  readonly from1904: boolean
  /** Formulas stand as their stored results: always where they need their own, which the engine can't. */
  readonly showsResults: boolean
  /** pt of the workbook's first font, which the usual row height is made for */
  readonly usualFontSize: number
}

const maximalRow = 1_048_576
const maximalCol = 16_384
/** days between the two first days */
const days1904 = 1462
/** Blocks that reach into one row; more come from damaged files. */
const mostFilled = 1000
/** The budget is asked for so many cells together. */
const countedAtOnce = 4096

/** Takes in the rows and cells of one sheet as they come. */
export class CellReader implements CellVisitor {
  readonly cells: CellTable = {}
  readonly rows: Record<number, RowJson> = {}
  /** Counts, not indexes. */
  rowCount = 0
  colCount = 0

  readonly #source: CellSource
  readonly #sheetName: string
  readonly #shared = new Map<string, FormulaTemplate | undefined>()
  /** Blocks that one formula fills. */
  #filled: FilledBlock[] = []
  #row = -1
  #col = -1
  #line: Record<number, CellEntry> = {}
  /** Rows without any stay out of the table. */
  #hasCells = false
  #count = 0
  readonly #height: RowHeight
  /** Hears of each number that a cell shows, also as the stored result of a formula. */
  readonly #onNumber: ((row: number, col: number, value: number) => void) | undefined

  constructor(
    source: CellSource,
    { name, rowHeight }: { readonly name: string; readonly rowHeight?: number | undefined },
    onNumber?: (row: number, col: number, value: number) => void,
  ) {
    this.#source = source
    this.#sheetName = name
    this.#height = new RowHeight({ height: rowHeight, fontSize: source.usualFontSize })
    this.#onNumber = onNumber
  }

  startRow(tag: Tag): void {
    const number = Number(tag.attribute('r'))
    this.#row = number >= 1 && number <= maximalRow ? number - 1 : this.#row + 1
    this.#col = -1
    this.#startLine()
    if (this.#filled.length)
      this.#filled = this.#filled.filter(({ area }) => area.bottom >= this.#row)
    const row = this.#readRow(tag)
    if (row) {
      this.rows[this.#row] = row
      this.rowCount = Math.max(this.rowCount, this.#row + 1)
    }
    this.#height.startRow(tag)
  }

  endRow(): void {
    const h = this.#height.px
    if (h) this.rows[this.#row] = { ...this.rows[this.#row], h }
  }

  #readRow(tag: Tag): RowJson | undefined {
    const isOn = (name: string) => /^(?:1|true)$/.test(tag.attribute(name) ?? '')
    const level = Number(tag.attribute('outlineLevel'))
    const row: RowJson = {
      ...(isOn('hidden') && { hidden: true }),
      ...(isOn('customFormat') && { s: this.#source.styles.idOf(tag.attribute('s')) }),
      ...(level > 0 && { outlineLevel: level }),
      ...(isOn('collapsed') && { collapse: true }),
    }
    return Object.keys(row).length ? row : undefined
  }

  cell(stored: StoredCell): void {
    if (++this.#count % countedAtOnce === 0) this.#source.budget.addElements(countedAtOnce)
    this.#place(stored.ref)
    if (this.#row >= maximalRow || this.#col >= maximalCol) return
    const entry = this.#readEntry(stored)
    if (entry.v !== undefined) {
      this.#height.addCell(this.#source.styles.formatOf(entry.s), entry.v)
    }
    if (!this.#hasCells) {
      this.#hasCells = true
      this.cells[this.#row] = this.#line
      this.rowCount = Math.max(this.rowCount, this.#row + 1)
    }
    // Days from 1904 on would have to be counted anew.
    if (!this.#source.from1904) keepResult(entry, stored, this.#source)
    this.#line[this.#col] = entry
    this.colCount = Math.max(this.colCount, this.#col + 1)
    if (!this.#onNumber || !stored.value || (stored.type ?? 'n') !== 'n') return
    this.#onNumber(this.#row, this.#col, Number(stored.value))
  }

  /** Reads a label such as "B3". */
  #place(ref: string | undefined): void {
    this.#col++
    if (!ref) return
    let row = 0
    let col = 0
    for (let at = 0; at < ref.length; at++) {
      const code = ref.charCodeAt(at)
      if (code >= 65) col = col * 26 + (code & 31)
      else if (code >= 48) row = row * 10 + code - 48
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

  #readEntry(stored: StoredCell): CellEntry {
    const s = this.#styleOf(stored)
    const block = this.#filled.length > 0 ? this.#findBlock() : undefined
    if (block) {
      block.addResult(this.#row, this.#col, stored.value)
      return { s }
    }
    const formula = stored.formula && this.#writeFormula(stored.formula)
    if (formula !== undefined) {
      const wasZero = isZero(stored) && stored.formula?.type !== 'array'
      const entry = {
        s: this.#withOwnFormat(s),
        v: `=${wasZero ? emptyAsZero(formula) : formula}`,
      }
      if (stored.formula?.type === 'array') this.#startBlock(stored, entry)
      return entry
    }
    const value = readValue(stored, this.#source)
    if (value === undefined || value === '') return { s }
    if (stored.type === 'e') return { s: this.#unquoted(s), v: value }
    if (looksLikeFormula(value)) return { s: this.#quoted(s), v: value }
    const isFrom1904 = this.#source.from1904 && stored.type !== 'd'
    return { s, v: isFrom1904 ? this.#countFrom1900(value, s) : value }
  }

  /** A number stays in one line, whatever its cell says of texts. */
  #styleOf({ style, type = 'n', value }: StoredCell): number {
    const { styles } = this.#source
    const id = styles.idOf(style)
    if (type !== 'n' || value === undefined || !styles.formatOf(id).alignment.w) return id
    return styles.change(id, 'one line', format => {
      const { w: _, ...alignment } = format.alignment
      return { ...format, alignment }
    })
  }

  #findBlock(): FilledBlock | undefined {
    return this.#filled.find(({ area }) => isInside(area, this.#row, this.#col))
  }

  /** A text that only looks like a formula. */
  #quoted(style: number): number {
    return this.#source.styles.change(style, 'quoted', format => ({ ...format, quotePrefix: true }))
  }

  /** A cell without a number format would take over that of the cells which its formula reads. */
  #withOwnFormat(style: number): number {
    return this.#source.styles.change(this.#unquoted(style), 'own format', format =>
      format.numberFormat ? format : { ...format, numberFormat: plainNumbers },
    )
  }

  /** The apostrophe before a text stays with its cell when a formula takes the text's place. */
  #unquoted(style: number): number {
    const { styles } = this.#source
    if (!styles.formatOf(style).quotePrefix) return style
    return styles.change(style, 'unquoted', ({ quotePrefix: _, ...format }) => format)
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

  /** Undefined where the stored result must do. */
  #writeFormula(formula: StoredFormula): string | undefined {
    if (formula.type === 'dataTable' || this.#source.showsResults) return undefined
    if (formula.type === 'shared' && formula.shared !== undefined) {
      if (formula.text) this.#shared.set(formula.shared, this.#readTemplate(formula.text))
      return this.#shared.get(formula.shared)?.write(this.#row, this.#col)
    }
    if (!formula.text) return undefined
    const isArray = formula.type === 'array'
    if (isArray && this.#filled.length >= mostFilled) return undefined
    const block = isArray ? measureArea(readArea(formula.ref)) : undefined
    return this.#readTemplate(formula.text, block)?.write(this.#row, this.#col)
  }

  #startBlock({ formula, value }: StoredCell, entry: CellEntry): void {
    const area = readArea(formula?.ref)
    if (!area || (area.top === area.bottom && area.left === area.right)) return
    this.#filled.push(new FilledBlock(area, entry, value))
  }

  #readTemplate(text: string, block?: BlockSize): FormulaTemplate | undefined {
    const home = { sheetName: this.#sheetName, row: this.#row, col: this.#col }
    return FormulaTemplate.read(text, home, this.#source.formulas, block)
  }
}

/** An array formula without a range is that of its own cell. */
function measureArea(area: Area | undefined): BlockSize {
  if (!area) return oneCell
  return { height: area.bottom - area.top + 1, width: area.right - area.left + 1 }
}

/** Shows numbers as a cell without a number format does. */
const plainNumbers = 'General;-General'

function isZero({ type, value }: StoredCell): boolean {
  return (type === undefined || type === 'n') && value !== undefined && Number(value) === 0
}
