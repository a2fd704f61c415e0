import type { FormulaItem } from '../depend/formula-item.ts'
import { TaskHandlerBase } from './task-handler.ts'

/** Evaluates formulas again that ran out of room where they were first asked for. */
export class FormulaRecalculator extends TaskHandlerBase {
  readonly #items = new Set<FormulaItem>()
  #current: FormulaItem | undefined

  /** One that fails even here would fail for ever, and isn't taken again. */
  addTask(item: FormulaItem): void {
    if (item === this.#current) return
    this.#items.add(item)
    this.fireAddEvent()
  }

  removeTask(item: FormulaItem): void {
    this.#items.delete(item)
  }

  override hasTask(): boolean {
    return this.#items.size > 0
  }

  override *runTask(): Generator<undefined, void> {
    for (const item of [...this.#items]) {
      if (!this.#items.has(item)) continue
      const plugin = item.sheet.formula
      this.#current = item
      try {
        plugin?.generateChangeDep([[item.row, item.col]], 'reset')
        plugin?.updateItem(item)
      } finally {
        this.#current = undefined
        this.#items.delete(item)
      }
      yield
    }
  }
}
