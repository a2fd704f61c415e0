import { ValidationDropdownButton } from '../../cell/dropdown-buttons.ts'
import type { ValidationPlugin } from '../../features/validation/validation-plugin.ts'
import type { Coord } from '../../range/coord.ts'
import type { Bound, ViewPx } from '../geometry.ts'
import { GridPlugin } from '../grid-plugin.ts'
import { getFrozenCount } from '../view/visible-lines.ts'

/** px at zoom 1, above and below the middle of the arrow, where the mouse is still on it */
const arrowReach = 6

/** Lights the arrow of a list of values under the mouse, and has the host explain the rule of a cell. */
export class ValidationGridPlugin extends GridPlugin {
  static override readonly pluginName = 'orliValidation'

  /** The cell whose arrow is lit. */
  #hoverCoord: Coord | null = null
  /** The rule that the host explains now. */
  #lastValidation: string | null = null

  override initHook(): void {
    const grid = this.hot
    grid.addHook('afterOnCellMouseOver', (_, event, cell, merged, bound) => {
      const start = merged?.getTopLeftCorner() ?? cell
      this.pointAt(event, start, bound)
      this.#handleTip(cell, start, bound)
    })
    grid.addHook('beforeHideSheet', () => {
      this.#hoverCoord = null
      this.#hideTip()
    })
  }

  isHovering(row: number, col: number): boolean {
    return this.#hoverCoord?.row === row && this.#hoverCoord.col === col
  }

  get #rules(): ValidationPlugin | undefined {
    return this.getSheet()?.getValidationPlugin() as ValidationPlugin | undefined
  }

  /** Lights the arrow under the mouse. Answers whether there is one. */
  pointAt(event: MouseEvent, cell: Coord, bound: Bound<ViewPx>): boolean {
    const isOver = this.#hasArrow(cell) && this.#isOverArrow(event, cell, bound)
    if (isOver && this.isHovering(cell.row, cell.col)) return true
    this.#light(false)
    this.#hoverCoord = isOver ? cell : null
    this.#light(true)
    return isOver
  }

  #light(isHovered: boolean): void {
    const cell = this.#hoverCoord
    if (cell) this.getView().renderer.redrawValidationDropdown(cell.row, cell.col, isHovered)
  }

  #hasArrow({ row, col }: Coord): boolean {
    if (!this.#rules?.hasDropdown(row, col)) return false
    // The button of a filter takes the place of the arrow. Where the past is shown, filters have none.
    const hasFilterButton = this.getSheet()?.getFilterPlugin()?.hasDropdown(row, col)
    return !hasFilterButton || this.getWorkbook()!.isHistoryMode()
  }

  #isOverArrow(event: MouseEvent, cell: Coord, { x, y, width, height }: Bound<ViewPx>): boolean {
    const view = this.getView()
    const zoom = this.hot.getZoomLevel()
    const point = view.getViewPoint(event)
    const middle = y + height / 2
    // The arrow stands at the end of the cell: frozen columns hide it only with all of the cell.
    const isUnderFrozen =
      cell.row >= getFrozenCount(view.viewport, this.getSheet()!, 'row') &&
      middle <= view.getFreezeSize().freezeHeight
    return (
      !isUnderFrozen &&
      point.x >= x + width - ValidationDropdownButton.getPadding() * zoom &&
      Math.abs(point.y - middle) <= arrowReach * zoom
    )
  }

  /** Beside the lower right corner of the cell. Where the value breaks the rule there is a mark instead. */
  #handleTip(pointed: Coord, { row, col }: Coord, bound: Bound<ViewPx>): void {
    const rules = this.#rules
    const rule = rules?.getCellValidation(row, col)
    const isValid = rule && !rules!.getCellInvalid(row, col)
    const tip = isValid ? rules!.getValidationView(rule.id, row, col) : undefined
    if (!rule || !tip?.showHelp) {
      this.#hideTip()
      return
    }
    // The tip stays where it is while the mouse goes over cells of one rule.
    if (this.#lastValidation === rule.id) return
    this.#lastValidation = rule.id
    const view = this.getView()
    const { x, y, width, height } = view.toPageBound(bound)
    this.#host.show(tip, pointed.row, pointed.col, view.canvas, x + width, y + height)
  }

  #hideTip(): void {
    this.#lastValidation = null
    this.#host.hide()
  }

  get #host() {
    return this.hot.getUIBridge().editor.validationTip
  }
}
