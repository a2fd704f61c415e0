import { isSameBox } from '../../../model/plugin/compare-positions.ts'
import type { DrawingPosition } from '../../../model/plugin/drawing-position.ts'
import type { DrawingRecord } from '../../../model/plugin/drawing-record.ts'
import type { DrawingPx } from '../../geometry.ts'
import type { GridInstance } from '../../grid-instance.ts'
import type { SheetView } from '../../view/sheet-view.ts'
import { getStoredRect, type Rect } from '../drawing-rect.ts'
import type { DrawingView } from '../drawing-view.ts'

/** Knows where the workbook has each drawing, and can tell it another place. */
export interface DrawingPlaces {
  readonly hot: GridInstance
  getView(): SheetView
  findDrawing(id: string): DrawingRecord | null
  getDrawingPosition(view: DrawingView): DrawingPosition
  /** Answers whether the workbook has taken the new place. */
  resizeDrawing(view: DrawingView, position: DrawingPosition, sheetId?: string): Promise<boolean>
  /** A place in the form in which the workbook stores it. */
  createDrawingPosition(rect: Rect<DrawingPx>, type?: DrawingPosition['type']): DrawingPosition
}

interface StoredPlace {
  readonly sheetId: string
  readonly position: DrawingPosition
}

/**
 * Moves of which the workbook doesn't know yet: a drawing follows the mouse at once. One that the workbook refuses is
 * taken back.
 */
export class MovesAhead {
  readonly #places: DrawingPlaces
  /** Where the workbook has the drawings that may lie elsewhere by now. */
  readonly #known = new Map<DrawingView, StoredPlace>()

  constructor(places: DrawingPlaces) {
    this.#places = places
  }

  has(view: DrawingView): boolean {
    return this.#known.has(view)
  }

  begin(view: DrawingView): void {
    const known = this.#known.get(view) ?? {
      sheetId: this.#places.hot.sheetId!,
      position: this.#places.getDrawingPosition(view),
    }
    // A record of its own for each move, by which `finish` sees that another one has begun.
    this.#known.set(view, { ...known })
  }

  forget(view: DrawingView): void {
    this.#known.delete(view)
  }

  /** Tells the workbook where the drawing is now. Answers whether the move was taken back. */
  async finish(view: DrawingView): Promise<boolean> {
    const known = this.#known.get(view)
    if (!known) return false
    const places = this.#places
    const { sheetId, position: former } = known
    const rect = getStoredRect(places.getView(), view.rect)
    const position = places.createDrawingPosition(rect, former.type)
    const isMoved = !isSameBox(
      view.getRenderPositionInView(position),
      view.getRenderPositionInView(former),
    )
    const told: StoredPlace = { sheetId, position }
    this.#known.set(view, told)
    const isDone = !isMoved || (await this.#tell(view, told))
    // It was moved again meanwhile, and stays where that has led.
    if (this.#known.get(view) !== told) return false
    this.#known.delete(view)
    if (isDone) return false
    const drawing = places.findDrawing(view.id)
    if (drawing) view.updateViewPosition(drawing.getPosition())
    return true
  }

  /** A move that fails counts as refused: else the drawing would no longer follow its cells. */
  async #tell(view: DrawingView, { position, sheetId }: StoredPlace): Promise<boolean> {
    try {
      return await this.#places.resizeDrawing(view, position, sheetId)
    } catch (error) {
      console.warn("A drawing couldn't be moved.", error)
      return false
    }
  }
}
