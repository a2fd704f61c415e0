import type { GridInstance } from '../../../grid/grid-instance.ts'
import type { DraggedCells } from '../../../grid/hooks/grid-hooks.ts'
import { toWholeLines } from '../../../grid/selection/whole-lines.ts'
import { toCellRange } from '../../../model/cells/merged-cell.ts'
import type { Sheet } from '../../../model/cells/sheet.ts'
import { getLocaleConverter } from '../../../model/locale/locale-converter.ts'
import { type Coord, offsetCoord } from '../../../range/coord.ts'
import { HighlightRange } from '../../../range/highlight-range.ts'
import { SheetRange } from '../../../range/sheet-range.ts'
import type { TextRange } from '../../../shared/text-selection.ts'
import { RangeAddress } from '../../../syntax/range-address.ts'
import type { CellInput } from '../cell-input.ts'
import { canInsertReference } from './can-insert-reference.ts'

/** The reference that was picked last. The next one takes its place while the caret stands behind it. */
interface PickedReference extends TextRange {
  readonly from: Coord
  readonly to: Coord
}

/** The cell that holds the formula */
export interface FormulaPlace {
  readonly sheet: Sheet
  readonly range: SheetRange
}

/** Writes cells into the formula that is being typed, as they are pressed on or reached by arrows. */
export class ReferencePicker {
  readonly #grid: GridInstance
  readonly #getInput: () => CellInput
  #picked: PickedReference | null = null
  #isDragging = false

  constructor(grid: GridInstance, getInput: () => CellInput) {
    this.#grid = grid
    this.#getInput = getInput
  }

  get isDragging(): boolean {
    return this.#isDragging
  }

  /** Answers whether the cell is picked. `isAdding` keeps the reference that was picked before. */
  press(cell: Coord, { sheet }: FormulaPlace, isAdding: boolean): boolean {
    let place = this.#updatePlace()
    if (!place) return false
    if (isAdding && place === this.#picked) {
      const { argumentSeparator } = getLocaleConverter(sheet.getWorkbook().getLocale())
      const { end } = place
      this.#write(argumentSeparator, { start: end, end })
      place = { start: end + 1, end: end + 1 }
    }
    this.#isDragging = true
    this.#pick(place, cell, cell, sheet)
    return true
  }

  /** Extends the picked range to the cell. Over a header, that is the first cell in view. */
  dragTo(cell: Coord, { sheet }: FormulaPlace): void {
    const picked = this.#picked
    if (!picked || !this.#isDragging) return
    const { row, col } = picked.from
    const to = {
      row: row >= 0 && cell.row < 0 ? this.#grid.getFirstVisibleRow() : cell.row,
      col: col >= 0 && cell.col < 0 ? this.#grid.getFirstVisibleCol() : cell.col,
    }
    this.#pick(picked, picked.from, to, sheet)
  }

  /** Null while nothing is dragged. */
  getDragged(place: FormulaPlace): DraggedCells | null {
    const first = this.#picked
    if (!first || !this.#isDragging) return null
    // `to` is asked for again and again while the mouse moves on.
    const getLast = () => this.#picked?.to ?? first.to
    return {
      from: first.from,
      get to() {
        return getLast()
      },
      extendTo: cell => this.dragTo(cell, place),
    }
  }

  finish(): void {
    this.#isDragging = false
  }

  /**
   * Moves the picked reference by the step, or picks the cell that is a step away from the formula's own.
   * Answers whether the caret stands where a reference can be.
   */
  move({ row, col }: Coord, { sheet, range }: FormulaPlace, extendsEnd: boolean): boolean {
    const place = this.#updatePlace()
    const { sheet: shown, view } = this.#grid
    if (!place || !shown) return false
    const former = place === this.#picked ? this.#picked : { from: range.from, to: range.from }
    const start = extendsEnd ? former.from : former.to
    const moved = new HighlightRange(start.row, start.col, former.to.row, former.to.col)
    // The hooks lengthen the step over hidden lines and merged cells, as they do for selections.
    const step = { row, col }
    this.#grid.runHooks(extendsEnd ? 'modifyTransformEnd' : 'modifyTransformStart', step, moved)
    const next = offsetCoord(former.to, step)
    const to = {
      row: Math.min(Math.max(next.row, 0), shown.countRows() - 1),
      col: Math.min(Math.max(next.col, 0), shown.countCols() - 1),
    }
    this.#pick(place, extendsEnd ? former.from : to, to, sheet)
    view.scrollToRange(new SheetRange(to.row, to.col, to.row, to.col))
    return true
  }

  #pick({ start, end }: TextRange, from: Coord, to: Coord, sheet: Sheet): void {
    const { sheet: shown } = this.#grid
    if (!shown) return
    const range = toRange(shown, from, to)
    const label = RangeAddress.toLabel(range, shown === sheet ? undefined : shown)
    this.#write(label, { start, end })
    this.#picked = { start, end: start + label.length, from, to }
  }

  /** Where the next reference goes. Forgets the picked one when the caret isn't behind it any more. */
  #updatePlace(): TextRange | null {
    const input = this.#getInput()
    const { formula } = input
    const range = input.getSelection()
    if (!formula || !range) return null
    const picked = this.#picked
    if (picked && range.start === range.end && range.end === picked.end) {
      const last = formula.tokens.getTokenByPos(picked.end)
      if (last?.token.isRange() && last.pos === picked.start) return picked
    }
    this.#picked = null
    return canInsertReference(formula.tokens, range.start) ? range : null
  }

  #write(text: string, { start, end }: TextRange): void {
    const input = this.#getInput()
    const formula = input.textList.getPlainText()
    const caret = start + text.length
    const now = formula.slice(0, start) + text + formula.slice(end)
    input.replaceValue(now, { start: caret, end: caret })
  }
}

/** Whole rows or columns where the pick began on a header, whose row or column is negative */
function toRange(sheet: Sheet, from: Coord, to: Coord): SheetRange {
  if (from.row >= 0 && from.col >= 0) {
    const [row, col] = [Math.max(to.row, 0), Math.max(to.col, 0)]
    const range = new SheetRange(from.row, from.col, row, col).normalize()
    // Of merged cells only the first one holds a value.
    const merged = toCellRange(sheet, range.from)
    if (!merged.includesRange(range)) return range
    return SheetRange.fromRange({ from: merged.from, to: merged.from })
  }
  const axis = from.row < 0 ? 'col' : 'row'
  const lines = [from[axis], to[axis]].map(line => Math.max(line, 0))
  return toWholeLines(sheet, axis, { from: Math.min(...lines), to: Math.max(...lines) })
}
