import type { Size } from '#common/size.ts'
import type { LocaleHelper } from '../../model/locale/locale-helper.ts'
import type { ParsedDateTime } from '../../model/locale/parsed-date-time.ts'
import type { Coord, Corners } from '../../range/coord.ts'
import type { ErrorValue } from '../../syntax/error-values.ts'
import * as errors from '../../syntax/error-values.ts'
import { extractSheetName } from '../../syntax/labels.ts'
import type { CellRangeRef } from '../../syntax/references.ts'
import { CircularFootprint } from './circular-footprint.ts'
import { DimensionHelper } from './dimension-helper.ts'
import type { EvalValue } from './eval-value.ts'
import type { FunctionTable } from './formula-function.ts'
import type { FormulaLanguage } from './formula-language.ts'
import { maxEvaluationDepth } from './limits.ts'
import type { ReadingOptions, VisibleReadingOptions } from './reading-options.ts'
import type { RefValue } from './ref-value.ts'
import { WorkBudget } from './work-budget.ts'
import { WorkClock } from './work-clock.ts'
import {
  type BlockVector,
  type EvalItem,
  type EvalSheet,
  type EvalWorkbook,
  type FormulaReader,
  formulaPluginName,
  type LineVector,
} from './workbook-access.ts'

/** Stands in for what a cell holds, to try a value before it is stored. */
export interface PreValidateCell {
  readonly sheetId: string
  readonly row: number
  readonly col: number
  readonly value: unknown
}

export interface EvalOptions {
  readonly sheetId: string
  /** The formula that is evaluated. Absent when only its value is of interest. */
  readonly item?: EvalItem | undefined
  /** Other formulas go on reckoning with the result: a third has more digits than are shown. */
  readonly keepsDigits?: boolean
  readonly preValidateCell?: PreValidateCell | undefined
  /** How far from its own cell the formula is evaluated: references without "$" mean others there. */
  readonly offset?: Readonly<Coord> | undefined
}

/** One formula under evaluation. A failure ends it, so members that change for a while needn't be set back then. */
interface Evaluation {
  readonly item: EvalItem | undefined
  readonly keepsDigits: boolean
  readonly dimHelper: DimensionHelper
  readonly budget: WorkBudget
  /** The formulas of defined names that are being evaluated for it, each inside the one before. */
  readonly names: string[]
  /** The names that the formula itself gives to values, as LET does */
  locals: LocalNames | undefined
  /** Calls that wait for their arguments */
  lazyDepth: number
  /** The number of sheets and formulas that were waiting before it. */
  readonly sheetCount: number
  readonly itemCount: number
  /** The formula calls for something that this engine doesn't have, and other programs may. */
  isBeyondEngine: boolean
}

/** By names in lower case. Those of the calls around hold, too. */
export interface LocalNames {
  readonly values: ReadonlyMap<string, EvalValue>
  readonly outer: LocalNames | undefined
}

/** What reading a cell costs, in steps of the `WorkBudget` */
const readSteps = 5

/** What the formulas of a workbook are evaluated in. One formula's reading of a cell begins another. */
export class EvalContext {
  readonly workbook: EvalWorkbook
  language: FormulaLanguage
  readonly footprint = new CircularFootprint()
  readonly clock = new WorkClock()
  readonly #sheets: EvalSheet[] = []
  readonly #evaluations: Evaluation[] = []
  #preValidateCell: PreValidateCell | undefined

  constructor(workbook: EvalWorkbook, language: FormulaLanguage) {
    this.workbook = workbook
    this.language = language
  }

  /** The functions that formulas may call. */
  get functions(): FunctionTable {
    return this.language.functions
  }

  /** Whether empty cells stay null up to the end of the formula, as `emptyResult` then takes their place */
  get keepNull(): boolean {
    return this.language.emptyResult !== null
  }

  get keepsDigits(): boolean {
    return this.#evaluations.at(-1)?.keepsDigits ?? false
  }

  /** The formula that depends on what is read now. For an evaluation without one, it is that of the evaluation around it. */
  get item(): EvalItem | undefined {
    return this.footprint.top()
  }

  get preValidateCell(): PreValidateCell | undefined {
    return this.#preValidateCell
  }

  /** The number of formulas that wait for one another. */
  get depth(): number {
    return this.#evaluations.length
  }

  isTooDeep(): boolean {
    return this.depth >= maxEvaluationDepth
  }

  /** What the formula under evaluation may still do. */
  get budget(): WorkBudget {
    return this.#evaluations.at(-1)!.budget
  }

  /** Whether the formula under evaluation calls for something that the engine doesn't have. */
  get isBeyondEngine(): boolean {
    return this.#evaluations.at(-1)!.isBeyondEngine
  }

  markBeyondEngine(): void {
    this.#evaluations.at(-1)!.isBeyondEngine = true
  }

  /** False when the formula waits for itself or its sheet is gone: then there is nothing to end. */
  preExec({ sheetId, item, keepsDigits = false, preValidateCell }: EvalOptions): boolean {
    const itemCount = this.footprint.size
    if (item && !this.footprint.push(item)) {
      this.footprint.markCircularReferences(item)
      return false
    }
    const sheet = this.workbook.getSheetById(sheetId)
    if (!sheet) {
      if (item) this.footprint.pop()
      return false
    }
    if (this.depth === 0) this.clock.start()
    this.#evaluations.push({
      item,
      keepsDigits,
      dimHelper: new DimensionHelper(),
      budget: new WorkBudget(this.clock),
      names: [],
      locals: undefined,
      lazyDepth: 0,
      sheetCount: this.#sheets.length,
      itemCount,
      isBeyondEngine: false,
    })
    this.#sheets.push(sheet)
    if (preValidateCell) this.#preValidateCell = preValidateCell
    return true
  }

  /** False when the formula turned out to depend on itself. */
  postExec({ item, preValidateCell }: EvalOptions): boolean {
    const { sheetCount, itemCount } = this.#evaluations.pop()!
    if (this.depth === 0) this.clock.stop()
    // A failure may have left behind what was under way.
    this.#sheets.length = sheetCount
    while (this.footprint.size > itemCount) this.footprint.pop()
    if (preValidateCell && this.#preValidateCell === preValidateCell) {
      this.#preValidateCell = undefined
    }
    return !item?.circularRef
  }

  /** Drops the evaluations that a failure cut short, down to the given depth. */
  unwind(depth: number): void {
    this.#evaluations.length = Math.min(depth, this.depth)
  }

  /** As `#read` does it, but without a function made for each of the many cells that formulas read. */
  cellValue(ref: RefValue, options: ReadingOptions): unknown {
    const reader = this.#enter(ref)
    if (!reader) return errors.ref
    const { row, col } = ref.getCells()[0]!
    const value = reader.cellValue(row, col, this, options)
    this.#sheets.pop()
    return value
  }

  /** Rows of values; whole rows and columns end with the sheet. */
  rangeValue(ref: RefValue, options: ReadingOptions): unknown {
    return this.#readBlock(ref, options, (reader, { from, to }) =>
      reader.rangeValue(from, to, this, options),
    )
  }

  visibleCellValue(ref: RefValue, options: VisibleReadingOptions): unknown {
    const { row, col } = ref.getCells()[0]!
    return this.#read(ref, reader => reader.visibleCellValue(row, col, this, options))
  }

  visibleRangeValue(ref: RefValue, options: VisibleReadingOptions): unknown {
    return this.#readBlock(ref, options, (reader, { from, to }) =>
      reader.visibleRangeValue(from, to, this, options),
    )
  }

  /** Lends a view of one row, which reads only the cells that are asked for. */
  createRowVector<Result>(
    ref: RefValue,
    options: ReadingOptions,
    use: (vector: LineVector) => Result,
  ): Result | ErrorValue {
    return this.#read(ref, reader =>
      use(reader.createRowVector(this.#getCells(ref), this, options)),
    )
  }

  createColumnVector<Result>(
    ref: RefValue,
    options: ReadingOptions,
    use: (vector: LineVector) => Result,
  ): Result | ErrorValue {
    return this.#read(ref, reader =>
      use(reader.createColumnVector(this.#getCells(ref), this, options)),
    )
  }

  createRangeVector<Result>(
    ref: RefValue,
    options: ReadingOptions,
    use: (vector: BlockVector) => Result,
  ): Result | ErrorValue {
    return this.#read(ref, reader =>
      use(reader.createRangeVector(this.#getCells(ref), this, options)),
    )
  }

  /** The formula of a single cell, with its "=". */
  getFormulaText(ref: RefValue): string | undefined {
    const { row, col } = ref.getCells()[0]!
    const text = this.#read(ref, reader => reader.getFormulaText(row, col))
    return typeof text === 'string' ? text : undefined
  }

  getExternalRange(linkId: string, range: string): unknown {
    return getReader(this.getCurrentInstance()).getExternalValue(linkId, range, this)
  }

  rangeDimension(ref: RefValue): Size {
    const sheet = this.getInstance(ref)
    if (!sheet) return { height: 1, width: 1 }
    const { from, to } = ref.getCorners()
    return {
      height: ref.isColRef() ? sheet.countRows() : to.row - from.row + 1,
      width: ref.isRowRef() ? sheet.countCols() : to.col - from.col + 1,
    }
  }

  /** The result depends on the place of the formula under evaluation. */
  addItemSelfImplicit(): void {
    this.item?.setSelfImplicit()
  }

  /** The sheet that references without a name mean */
  getCurrentInstance(): EvalSheet {
    return this.#sheets.at(-1)!
  }

  /** The sheet that a reference is to */
  getInstance({ shName }: Pick<RefValue, 'shName'>): EvalSheet | undefined {
    return shName === undefined ? this.getCurrentInstance() : this.workbook.getSheetByName(shName)
  }

  /** The formula of a defined name. The sheet's own names come before those of the workbook. */
  getVariable(name: string, sheetPrefix?: string): string | undefined {
    const names = this.workbook.getNameManager()
    const sheet = sheetPrefix
      ? this.workbook.getSheetByName(extractSheetName(`${sheetPrefix}!`))
      : this.getCurrentInstance()
    return sheet && (names.get(name, sheet.sheetId) || names.get(name))
  }

  /** Evaluates the formula of a defined name, unless it is inside itself: then the answer is undefined. */
  expandName<Result>(formula: string, evaluate: () => Result): Result | undefined {
    const evaluation = this.#evaluations.at(-1)!
    const { names, locals } = evaluation
    if (names.includes(formula) || names.length >= maxEvaluationDepth) return undefined
    names.push(formula)
    // The formula of a name doesn't see the names that the one around it gives to values.
    evaluation.locals = undefined
    const result = evaluate()
    names.pop()
    evaluation.locals = locals
    return result
  }

  /** The value that the formula itself gives a name. */
  findLocal(name: string): EvalValue | undefined {
    const key = name.toLowerCase()
    let scope = this.#evaluations.at(-1)!.locals
    while (scope && !scope.values.has(key)) scope = scope.outer
    return scope?.values.get(key)
  }

  get locals(): LocalNames | undefined {
    return this.#evaluations.at(-1)!.locals
  }

  /** Evaluates with further names. LET adds their values one by one while it does, as each may use those before. */
  withLocals<Result>(locals: LocalNames, evaluate: () => Result): Result {
    const evaluation = this.#evaluations.at(-1)!
    const { locals: before } = evaluation
    evaluation.locals = locals
    const result = evaluate()
    evaluation.locals = before
    return result
  }

  get lazyDepth(): number {
    return this.#evaluations.at(-1)!.lazyDepth
  }

  callLazily<Result>(call: () => Result): Result {
    const evaluation = this.#evaluations.at(-1)!
    evaluation.lazyDepth++
    const result = call()
    evaluation.lazyDepth--
    return result
  }

  /** The date or time that a text spells */
  readDate(text: string): ParsedDateTime | null {
    return this.language.readDate(text, this)
  }

  getLocale(): LocaleHelper {
    return this.workbook.getLocale()
  }

  getDimHelper(): DimensionHelper {
    return this.#evaluations.at(-1)!.dimHelper
  }

  /** Only for a reference whose sheet exists, as `#read` has made sure. */
  #getCells(ref: RefValue): CellRangeRef {
    return ref.toCellRef(this)!.toRange() as CellRangeRef
  }

  #read<Result>(ref: RefValue, use: (reader: FormulaReader) => Result): Result | ErrorValue {
    const reader = this.#enter(ref)
    if (!reader) return errors.ref
    const result = use(reader)
    this.#sheets.pop()
    return result
  }

  /** Where empty cells count, a range costs what it spans inside the sheet. */
  #readBlock<Result>(
    ref: RefValue,
    { skipEmpty }: ReadingOptions,
    use: (reader: FormulaReader, corners: Corners) => Result,
  ): Result | ErrorValue {
    const sheet = this.getInstance(ref)
    const corners = ref.getCorners()
    if (sheet && !skipEmpty) {
      const { from, to } = corners
      const height = Math.min(to.row, sheet.countRows() - 1) - from.row + 1
      const width = Math.min(to.col, sheet.countCols() - 1) - from.col + 1
      this.budget.spend(readSteps * Math.max(height, 0) * Math.max(width, 0))
    }
    return this.#read(ref, reader => use(reader, corners))
  }

  /**
   * Makes the reference's sheet the current one. The caller takes it off `#sheets` when it has read; after a failure
   * `postExec` does.
   */
  #enter(ref: RefValue): FormulaReader | null {
    const sheet = this.getInstance(ref)
    const item = ref.isImplicit ? this.item : undefined
    if (!sheet) {
      item?.setUnknownName(ref.shName!)
      return null
    }
    const reader = getReader(sheet)
    if (item) reader.addImplicitDep(item, ref.toRange())
    this.#sheets.push(sheet)
    return reader
  }
}

function getReader(sheet: EvalSheet): FormulaReader {
  return sheet.getPlugin(formulaPluginName) as FormulaReader
}
