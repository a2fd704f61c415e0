import type { LocaleHelper } from '../../model/locale/locale-helper.ts'
import type { ParsedDateTime } from '../../model/locale/parsed-date-time.ts'
import { extractSheetName } from '../../syntax/labels.ts'
import { CircularFootprint } from './circular-footprint.ts'
import type { DimensionHelper } from './dimension-helper.ts'
import { type EvalOptions, Evaluation, type PreValidateCell } from './evaluation.ts'
import type { FunctionTable } from './formula-function.ts'
import type { FormulaLanguage } from './formula-language.ts'
import { maxEvaluationDepth } from './limits.ts'
import type { RefValue } from './ref-value.ts'
import { ReferenceReader } from './reference-reader.ts'
import { WorkBudget } from './work-budget.ts'
import { WorkClock } from './work-clock.ts'
import type { EvalItem, EvalSheet, EvalWorkbook } from './workbook-access.ts'

/** What the formulas of a workbook are evaluated in. One formula's reading of a cell begins another. */
export class EvalContext extends ReferenceReader {
  readonly workbook: EvalWorkbook
  language: FormulaLanguage
  readonly footprint = new CircularFootprint()
  readonly clock = new WorkClock()
  /** The innermost one, for which all others wait */
  #evaluation: Evaluation | undefined

  constructor(workbook: EvalWorkbook, language: FormulaLanguage) {
    super()
    this.workbook = workbook
    this.language = language
  }

  /** Undefined when the formula waits for itself or its sheet is gone. Any other evaluation must be ended by `postExec`. */
  preExec(options: EvalOptions): Evaluation | undefined {
    const { item, sheetId } = options
    if (item && !this.footprint.push(item)) {
      this.footprint.markCircularReferences(item)
      return undefined
    }
    const sheet = this.workbook.getSheetById(sheetId)
    if (!sheet) {
      if (item) this.footprint.pop()
      return undefined
    }
    if (!this.#evaluation) this.clock.start()
    this.#evaluation = new Evaluation(options, sheet, new WorkBudget(this.clock), this.#evaluation)
    return this.#evaluation
  }

  /** Ends also what a failure has left inside of it. False when the formula turned out to depend on itself. */
  postExec({ item, outer }: Evaluation): boolean {
    this.#evaluation = outer
    if (!outer) this.clock.stop()
    const itemCount = outer?.itemCount ?? 0
    while (this.footprint.size > itemCount) this.footprint.pop()
    return !item?.circularRef
  }

  /** Only while a formula is evaluated, as it is whenever a function is called */
  get evaluation(): Evaluation {
    return this.#evaluation!
  }

  /** The number of evaluations that wait for one another. */
  get depth(): number {
    return this.#evaluation?.depth ?? 0
  }

  isTooDeep(): boolean {
    return this.depth >= maxEvaluationDepth
  }

  /** What the formula under evaluation may still do. */
  get budget(): WorkBudget {
    return this.evaluation.budget
  }

  get preValidateCell(): PreValidateCell | undefined {
    return this.#evaluation?.preValidateCell
  }

  /** The formula that depends on what is read now. For an evaluation without one, it is that of the evaluation around it. */
  get item(): EvalItem | undefined {
    return this.footprint.top()
  }

  /** The result depends on the place of the formula under evaluation. */
  addItemSelfImplicit(): void {
    this.item?.setSelfImplicit()
  }

  getDimHelper(): DimensionHelper {
    return this.evaluation.dimHelper
  }

  /** The sheet of the formula under evaluation. */
  getCurrentInstance(): EvalSheet {
    return this.evaluation.sheet
  }

  /** The sheet that a reference names, or else the formula's own. */
  getInstance({ shName }: Pick<RefValue, 'shName'>): EvalSheet | undefined {
    return shName === undefined ? this.getCurrentInstance() : this.workbook.getSheetByName(shName)
  }

  /** The formula of a defined name. The sheet's own names come before those of the workbook. The prefix has no "!". */
  getVariable(name: string, sheetPrefix?: string): string | undefined {
    const names = this.workbook.getNameManager()
    const sheet = sheetPrefix
      ? this.workbook.getSheetByName(extractSheetName(`${sheetPrefix}!`))
      : this.getCurrentInstance()
    return sheet && (names.get(name, sheet.sheetId) || names.get(name))
  }

  /** The functions that formulas may call. */
  get functions(): FunctionTable {
    return this.language.functions
  }

  /** Whether empty cells stay null up to the end of the formula, as `emptyResult` then takes their place */
  get keepNull(): boolean {
    return this.language.emptyResult !== null
  }

  /** The date or time that a text spells */
  readDate(text: string): ParsedDateTime | null {
    return this.language.readDate(text, this)
  }

  getLocale(): LocaleHelper {
    return this.workbook.getLocale()
  }
}
