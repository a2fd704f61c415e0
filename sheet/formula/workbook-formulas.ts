import type { Sheet } from '../model/cells/sheet.ts'
import { NameContainer } from '../model/names/name-container.ts'
import type { Hyperlink } from '../model/plugin/hyperlink.ts'
import type { HyperlinkJson } from '../model/workbook/snapshot.ts'
import type { Workbook } from '../model/workbook/workbook.ts'
import type { Coord } from '../range/coord.ts'
import { fromA1ToR1C1 } from '../syntax/r1c1.ts'
import { AsyncCalculator } from './background/async-calculator.ts'
import { FormulaDepManager } from './depend/dependency-manager.ts'
import type { FormulaItem } from './depend/formula-item.ts'
import { FormulaItemBase } from './depend/formula-item-base.ts'
import { ItemEngine } from './depend/item-engine.ts'
import type { FormulaLanguage } from './evaluate/formula-language.ts'
import { createLink, isInternalLocation } from './internal-link.ts'

declare module '../model/workbook/parts.ts' {
  interface WorkbookParts {
    formulas: WorkbookFormulas
    dependencies: FormulaDepManager
    /** the formula of a cell */
    formula: FormulaItem
    language: FormulaLanguage
  }
}

export interface FormulaOptions {
  /** What formulas mean, where that is known already */
  readonly language?: FormulaLanguage | undefined
  /** What they mean in workbooks that come from files */
  readonly fileLanguage?: FormulaLanguage | undefined
  /** The background also works out the texts of cells that nobody looks at. */
  readonly withRenderCalculator?: boolean
}

/**
 * All by which a workbook computes, and follows what its formulas, names and links refer to. Without it the
 * cells show what their file stores.
 */
export class WorkbookFormulas {
  readonly engine: ItemEngine
  readonly calculator: AsyncCalculator
  readonly names: NameContainer
  readonly #workbook: Workbook
  readonly #fileLanguage: FormulaLanguage | undefined

  constructor(
    workbook: Workbook,
    { language, fileLanguage, withRenderCalculator = false }: FormulaOptions = {},
  ) {
    this.#workbook = workbook
    this.#fileLanguage = fileLanguage
    this.engine = new ItemEngine(workbook, language)
    this.calculator = new AsyncCalculator(workbook, this.engine, withRenderCalculator)
    this.names = new NameContainer(workbook)
  }

  /** From now on formulas mean what they do in files, those that are typed as well. */
  readAsInFiles(): void {
    if (this.#fileLanguage) this.engine.context.language = this.#fileLanguage
  }

  createDepManager(): FormulaDepManager {
    return new FormulaDepManager(this.#workbook)
  }

  /** Not the formula of any cell: it only learns the number format of what is read. */
  createBaseItem(): FormulaItemBase {
    return new FormulaItemBase()
  }

  /** The formula with its references as seen from the cell. */
  writeRelative(formula: string, { row, col }: Coord): string {
    return fromA1ToR1C1(formula, row, col)
  }

  createLink(json: HyperlinkJson, sheet: Sheet): Hyperlink {
    return createLink(json, sheet)
  }

  isInternalLocation(location: string): boolean {
    return isInternalLocation(location)
  }
}
