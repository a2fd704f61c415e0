import type { RangeJson } from '../../model/workbook/snapshot.ts'
import type { Axis } from '../../range/coord.ts'
import { lineAfterMove, type MoveSections } from '../../range/move-sections.ts'
import { FormulaItem } from './formula-item.ts'

/** Formulas by their cells. */
export class FormulaItemMatrix<Item extends FormulaItem = FormulaItem> {
  #items = new Map<string, Item>()
  /** Hears of each item that leaves. */
  readonly #removeHandler: (item: Item) => void

  constructor(removeHandler: (item: Item) => void = item => item.unregisterAll()) {
    this.#removeHandler = removeHandler
  }

  getCount(): number {
    return this.#items.size
  }

  get(row: number, col: number): Item | undefined {
    return this.#items.get(FormulaItem.createId(row, col))
  }

  /** `key` is an id as `FormulaItem.createId` makes it. */
  remove(key: string): Item | undefined {
    const item = this.#items.get(key)
    if (!item) return undefined
    this.#items.delete(key)
    this.#removeHandler(item)
    return item
  }

  each(visit: (item: Item) => void): void {
    for (const item of this.#items.values()) visit(item)
  }

  /** The test may change where an item stands. Those for which it fails leave. */
  filter(test: (item: Item) => boolean): void {
    const items = this.#items
    this.#items = new Map()
    for (const item of items.values()) {
      if (test(item)) this.add(item)
      else this.#removeHandler(item)
    }
  }

  /** Lines came, or with a negative delta they went and took their items along. */
  shift(axis: Axis, index: number, delta: number): void {
    this.filter(item => shiftItem(item, axis, index, delta))
  }

  move(axis: Axis, sections: MoveSections): void {
    this.filter(item => {
      item[axis] = lineAfterMove(item[axis], sections)
      return true
    })
  }

  /** Keeps, of the items inside, those whose row stays where it is. `order` counts from the first row. */
  sort(
    [top, left, bottom, right]: RangeJson,
    order: readonly number[],
    onDrop?: (item: Item) => void,
  ): void {
    this.filter(item => {
      const { row, col } = item
      const isInside = top <= row && row <= bottom && left <= col && col <= right
      if (!isInside || order[row - top] === row - top) return true
      onDrop?.(item)
      return false
    })
  }

  clear(): void {
    const items = this.#items
    this.#items = new Map()
    for (const item of items.values()) this.#removeHandler(item)
  }

  protected add(item: Item): void {
    this.#items.set(FormulaItem.createId(item.row, item.col), item)
  }
}

/** Moves the item along with its line. False when it stood in a line that went. */
export function shiftItem(item: FormulaItem, axis: Axis, index: number, delta: number): boolean {
  if (item[axis] < index) return true
  const line = item[axis] + delta
  // An item that goes keeps its place: others may look for it there.
  if (line < index) return false
  item[axis] = line
  return true
}
