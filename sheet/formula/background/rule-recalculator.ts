import type { Sheet } from '../../model/cells/sheet.ts'
import type { Coord } from '../../range/coord.ts'
import { EvaluationLateError } from '../evaluate/limits.ts'
import type { WorkClock } from '../evaluate/work-clock.ts'
import { GrowingTurns } from './growing-turns.ts'
import { TaskHandlerBase } from './task-handler.ts'

/** Conditional formats or validation: they keep the outcome of their rules for each cell. */
export interface CellRules {
  readonly pluginName: string
  readonly sheet: Sheet
  /** Fails with an `EvaluationLateError` where that takes longer than there is time. */
  updateCell(row: number, col: number): void
}

interface LateCell extends Coord {
  readonly rules: CellRules
  /** Kept beside the rules, which forget their sheet when it is gone */
  readonly sheet: Sheet
}

/** Finds out what rules say of cells for which a frame had no time. */
export class RuleRecalculator extends TaskHandlerBase {
  readonly #cells = new Map<string, LateCell>()
  readonly #turns: GrowingTurns<string>
  readonly #onResult: (sheet: Sheet) => void

  constructor(clock: WorkClock, onResult: (sheet: Sheet) => void) {
    super()
    this.#turns = new GrowingTurns(clock)
    this.#onResult = onResult
  }

  addTask(rules: CellRules, row: number, col: number): void {
    const { sheet, pluginName } = rules
    const key = `${sheet.sheetId} ${pluginName} ${row} ${col}`
    this.#cells.set(key, { rules, sheet, row, col })
    this.fireAddEvent()
  }

  override hasTask(): boolean {
    return this.#cells.size > 0
  }

  override *runTask(): Generator<undefined, void> {
    for (const [key, cell] of [...this.#cells]) {
      if (this.#isDone(key, cell)) {
        this.#cells.delete(key)
        this.#turns.forget(key)
        this.#onResult(cell.sheet)
      }
      yield
    }
  }

  /** Rules that never end are as good as none. */
  #isDone(key: string, { rules, sheet, row, col }: LateCell): boolean {
    if (!sheet.getWorkbook().hasSheet(sheet.sheetId)) return true
    try {
      this.#turns.run(key, () => rules.updateCell(row, col))
      return true
    } catch (failure) {
      if (!(failure instanceof EvaluationLateError)) throw failure
      return this.#turns.isHopeless(key)
    }
  }
}
