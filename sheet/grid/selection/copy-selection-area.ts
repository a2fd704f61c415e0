/*
 * Moves a frame along with the pointer while a selection is dragged, and keeps it inside the
 * sheet. `startDragging` stores the source and the cell that was gripped, each `updateDragging`
 * works out the place anew from these two, and `endDragging` returns source and target and clears
 * the area. The current target is kept nowhere but in `cellRange`.
 */
import { clamp } from 'es-toolkit'
import { type Coord, offsetCoord } from '../../range/coord.ts'
import { HighlightRange } from '../../range/highlight-range.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { SelectionArea } from './selection-area.ts'

/** Marks what was copied, and shows where a selection goes that is dragged by its edge. */
export class CopySelectionArea extends SelectionArea {
  /** What is dragged, and the cell by which the pointer took hold of it. */
  #drag: { readonly range: SheetRange; readonly coord: Coord } | null = null

  constructor() {
    super({ className: 'copy-selection', borderStyle: '2px dashed #009959', outerOffset: 1 })
  }

  override get preventPointer(): boolean {
    return !this.isDragging() && super.preventPointer
  }

  override getClassName(): string {
    return this.isDragging() ? 'copy-selection-dragging' : super.getClassName()
  }

  isDragging(): boolean {
    return this.#drag !== null
  }

  /**
   * The source is cloned, so that normalizing leaves the caller's range alone. A pointer at the
   * edge may be just outside, so the grip is clamped: B2:C3 taken at D4 counts as taken at C3.
   */
  startDragging(source: SheetRange, { row, col }: Coord): void {
    const range = source.clone().normalize()
    const [top, left, bottom, right] = range.toArray()
    const coord = { row: clamp(row, top, bottom), col: clamp(col, left, right) }
    this.#drag = { range, coord }
    this.#show(range)
  }

  /** `limit` is the last cell of the sheet. */
  updateDragging({ row, col }: Coord, limit: Coord): void {
    if (!this.#drag) return
    const { range, coord } = this.#drag
    const { from, to } = range
    // Counted from the start of the drag, not from the last move, so clamping adds up no error.
    // Rows 1 to 3 gripped at row 2 with the pointer at row 0 would move by -2, but -1 is the
    // limit, which gives rows 0 to 2.
    const delta = {
      row: clamp(row - coord.row, -from.row, limit.row - to.row),
      col: clamp(col - coord.col, -from.col, limit.col - to.col),
    }
    this.#show(SheetRange.fromRange({ from: offsetCoord(from, delta), to: offsetCoord(to, delta) }))
  }

  /**
   * Source and target are read before they are reset. Without a drag the area is cleared all the
   * same, and the answer is undefined.
   */
  endDragging(): { srcRange: SheetRange; targetRange: SheetRange } | undefined {
    const source = this.#drag?.range
    const target = this.cellRange
    this.#drag = null
    this.clear()
    return source && target ? { srcRange: source, targetRange: target } : undefined
  }

  #show({ from, to, type }: SheetRange): void {
    this.cellRange = new HighlightRange(from.row, from.col, to.row, to.col, type)
  }
}
