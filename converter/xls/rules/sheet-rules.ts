import { attempt } from '../../attempt.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { RecordType, type StoredRecord } from '../records.ts'
import type { SheetRecord, WorkbookGlobals } from '../workbook-globals.ts'
import { ConditionalFormats } from './conditional-formats.ts'
import { readFilterColumn, writeFilter } from './filter.ts'
import { readValidation } from './validations.ts'

/** The filter of a sheet, what changes the look of its cells and what they may hold. */
export class SheetRules {
  readonly #sheet: SheetRecord
  readonly #globals: WorkbookGlobals
  readonly #formats: ConditionalFormats
  readonly #validations: string[] = []
  /** The conditions of its columns; undefined without a filter. */
  #filter: string[] | undefined

  /** `overlays` are the looks that the rules of all sheets give to cells: this one adds its own. */
  constructor(sheet: SheetRecord, globals: WorkbookGlobals, overlays: XmlElement[]) {
    this.#sheet = sheet
    this.#globals = globals
    this.#formats = new ConditionalFormats(globals, overlays)
  }

  read({ type, open }: StoredRecord): void {
    if (type === RecordType.ruleCells) this.#formats.readCells(open())
    else if (type === RecordType.rule) this.#formats.readRule(open())
    else if (type === RecordType.laterRuleCells) this.#formats.readLaterCells(open())
    else if (type === RecordType.laterRule) this.#formats.readLaterRule(open())
    else if (type === RecordType.ruleAddition) this.#formats.readAddition(open())
    else if (type === RecordType.filter) this.#filter ??= []
    else if (type === RecordType.filterColumn) this.#filter?.push(readFilterColumn(open()))
    else if (type === RecordType.validation) {
      const validation = readValidation(open(), this.#globals)
      if (validation) this.#validations.push(validation)
    }
  }

  /** XML of all rules, in the order that modern files have them in. */
  write(): readonly string[] {
    const columns = this.#filter
    const number = this.#globals.sheets.indexOf(this.#sheet) + 1
    const filter = columns && attempt('A filter', () => writeFilter(number, columns, this.#globals))
    const validations = this.#validations.join('')
    return [
      ...(filter ? [filter] : []),
      ...this.#formats.write(),
      ...(validations ? [`<dataValidations>${validations}</dataValidations>`] : []),
    ]
  }
}
