import type { Sheet } from '../../model/cells/sheet.ts'
import { asComputing } from '../computing.ts'
import type { FormulaItem } from '../depend/formula-item.ts'
import type { WorkClock } from '../evaluate/work-clock.ts'
import { GrowingTurns } from './growing-turns.ts'
import { TaskHandlerBase } from './task-handler.ts'

/**
 * Evaluates formulas that couldn't be evaluated when they were first asked for: there was no time, or too many
 * formulas waited for one another.
 */
export class FormulaRecalculator extends TaskHandlerBase {
  readonly #items = new Set<FormulaItem>()
  /** Formulas that others wait for, the next one at the end */
  readonly #needed: FormulaItem[] = []
  readonly #turns: GrowingTurns<FormulaItem>
  readonly #onResult: (sheet: Sheet) => void
  #current: FormulaItem | undefined

  constructor(clock: WorkClock, onResult: (sheet: Sheet) => void) {
    super()
    this.#turns = new GrowingTurns(clock)
    this.#onResult = onResult
  }

  /** The formula that is being evaluated here may ask, too: `#evaluate` decides whether it is tried again. */
  addTask(item: FormulaItem): void {
    if (item === this.#current) return
    if (this.#current) this.#needed.push(item)
    this.#items.add(item)
    item.isWaiting = true
    this.fireAddEvent()
  }

  removeTask(item: FormulaItem): void {
    if (!this.#items.delete(item)) return
    item.isWaiting = false
    this.#turns.forget(item)
  }

  override hasTask(): boolean {
    return this.#items.size > 0
  }

  override *runTask(): Generator<undefined, void> {
    for (let item = this.#findNext(); item; item = this.#findNext()) {
      this.#current = item
      try {
        this.#evaluate(item)
      } finally {
        this.#current = undefined
      }
      yield
    }
  }

  #findNext(): FormulaItem | undefined {
    while (this.#needed.length > 0 && !this.#items.has(this.#needed.at(-1)!)) this.#needed.pop()
    return this.#needed.at(-1) ?? this.#items.values().next().value
  }

  #evaluate(item: FormulaItem): void {
    const { sheet, row, col } = item
    const plugin = sheet.formula
    // Others have read the error that stands in for the value.
    if (item.isStandIn) plugin?.generateChangeDep([[row, col]], 'reset')
    this.#turns.run(item, () => plugin?.updateItem(item))
    if (item.needUpdate && plugin && !this.#turns.isHopeless(item)) {
      // It goes to the end, as other formulas may be done sooner. One that others wait for is still the next in `#needed`.
      this.#items.delete(item)
      this.#items.add(item)
      return
    }
    if (item.needUpdate) asComputing(sheet.getWorkbook()).getFormulaParser().results.giveUp(item)
    this.removeTask(item)
    plugin?.fireResultEvent(item)
    this.#onResult(sheet)
  }
}
