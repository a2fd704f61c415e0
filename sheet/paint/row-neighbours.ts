import { SheetRange } from '../range/sheet-range.ts'
import { isEmptyValue } from '../shared/empty-value.ts'
import type { RenderScene } from './render-scene.ts'

/** px beside the view in which texts are looked for, however narrow it is */
const leastSearched = 5000

/** Knows what lies beside a cell in its row, also outside the view: how far a text can run, and what may run in. */
export class RowNeighbours {
  readonly #scene: RenderScene
  /** px: a text that begins further away is not looked for */
  readonly #farthest: number

  constructor(scene: RenderScene) {
    this.#scene = scene
    const { cols } = scene
    const width = cols.indices.reduce((sum, col) => sum + cols.sizeOf(col), 0)
    this.#farthest = Math.max(leastSearched, 2 * width)
  }

  /** px of the free cells on one side, in the same pane; no more are counted than are wanted. */
  findFreeRoom(row: number, col: number, step: 1 | -1, wanted: number): number {
    const { sheet, cols } = this.#scene
    const lastFrozen = cols.indices[cols.fixedCount - 1] ?? -1
    const isFrozen = col <= lastFrozen
    const end = Math.max(sheet.countCols() - 1, cols.indices.at(-1)!)
    const [first, last] = isFrozen ? [0, lastFrozen] : [lastFrozen + 1, end]
    let free = 0
    for (let at = col + step; at >= first && at <= last && free < wanted; at += step) {
      const width = cols.sizeOf(at)
      if (width === 0) continue
      if (!isEmptyValue(sheet.getDataAtCell(row, at))) break
      if (this.#hasButton(row, at) || !this.#isFree(row, at, at)) break
      free += width
    }
    return free
  }

  /** The nearest cell with a value, where nothing lies between that would stop its text. */
  findTextBeyond(
    row: number,
    col: number,
    step: 1 | -1,
  ): { col: number; passedWidth: number } | undefined {
    const { sheet, cols } = this.#scene
    const cells = sheet.getDataModel().getRow(row)?.cells ?? []
    const end = step === 1 ? cells.length : -1
    let passedWidth = 0
    for (let at = col + step; at * step < end * step; at += step) {
      if (passedWidth >= this.#farthest) return undefined
      const width = cols.sizeOf(at)
      if (width === 0) continue
      if (this.#hasButton(row, at)) return undefined
      if (!isEmptyValue(cells[at]?.value)) {
        return this.#isFree(row, col + step, at) ? { col: at, passedWidth } : undefined
      }
      passedWidth += width
    }
    return undefined
  }

  #hasButton(row: number, col: number): boolean {
    const { sheet, mode } = this.#scene
    if (mode === 'print') return false
    if (mode === 'normal' && sheet.getFilterPlugin()?.hasDropdown(row, col)) return true
    return sheet.getValidationPlugin()?.hasDropdown(row, col) ?? false
  }

  /** Whether no cell between the two, both included, is merged or filled by a formula elsewhere. */
  #isFree(row: number, a: number, b: number): boolean {
    const { sheet } = this.#scene
    const first = Math.min(a, b)
    const last = Math.max(a, b)
    if (sheet.getMergePlugin()?.getOverlap(new SheetRange(row, first, row, last)).length) {
      return false
    }
    for (let col = first; col <= last; col++) {
      const spill = sheet.getSpillRange(row, col)
      if (spill && !spill.isSingle() && isEmptyValue(sheet.getDataAtCell(row, col))) return false
    }
    return true
  }
}
