import type { Sheet } from '../../model/cells/sheet.ts'
import type { Coord } from '../../range/coord.ts'
import { EvaluationLateError } from '../evaluate/evaluation-errors.ts'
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
  /** Those of the newest frame */
  #cells = new Map<string, LateCell>()
  /** Those of the frames before, none of them empty, the last one at the end */
  readonly #earlier: Map<string, LateCell>[] = []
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

  /** What people see now comes first. */
  startFrame(): void {
    if (this.#cells.size === 0) return
    this.#earlier.push(this.#cells)
    this.#cells = new Map()
  }

  override hasTask(): boolean {
    return this.#cells.size > 0 || this.#earlier.length > 0
  }

  override *runTask(): Generator<undefined, void> {
    if (this.#cells.size === 0) this.#cells = this.#earlier.pop() ?? this.#cells
    const cells = this.#cells
    for (const [key, cell] of cells) {
      const isDone = this.#updateCell(key, cell)
      cells.delete(key)
      if (isDone) {
        this.#turns.forget(key)
        this.#onResult(cell.sheet)
      } else {
        // It goes to the end: others may be done sooner.
        cells.set(key, cell)
      }
      yield
    }
  }

  /** False where the cell needs another turn. Rules that never end are given up. */
  #updateCell(key: string, { rules, sheet, row, col }: LateCell): boolean {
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
