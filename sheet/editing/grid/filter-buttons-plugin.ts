import { filterDropdownBound } from '../../cell/dropdown-buttons.ts'
import type { Bound, ViewPx } from '../../grid/geometry.ts'
import { disableViewEvent, isViewEventDisabled } from '../../grid/input/view-event.ts'
import { FilterGridPlugin } from '../../grid/plugins/filter-grid-plugin.ts'
import type { Coord } from '../../range/coord.ts'
import { isContextClick } from '../../shared/context-click.ts'
import { isInside, isSameCell } from './same-place.ts'

/** Lights the buttons of the sheet's filter under the mouse, and has the host show what they filter by. */
export class FilterButtonsPlugin extends FilterGridPlugin {
  #hovered: Coord | null = null
  /** The cell whose filter menu the host shows. Its button stays lit. */
  #opened: Coord | null = null

  override initHook(): void {
    super.initHook()
    const grid = this.hot
    grid.addHook('afterOnCellMouseOver', (_, event, cell) => this.#hover(event, cell))
    grid.addHook('beforeOnCellMouseDown', (_, event, cell) => this.#press(event, cell))
    grid.addHook('afterRender', () => {
      this.#light(this.#hovered, true)
      this.#light(this.#opened, true)
    })
    grid.addHook('beforeHideSheet', () => {
      this.#hovered = null
      this.#opened = null
    })
  }

  #hover(event: MouseEvent, cell: Coord): void {
    const next = this.#findBound(event, cell) ? cell : null
    if (isSameCell(this.#hovered, next)) return
    const former = this.#hovered
    this.#hovered = next
    if (!isSameCell(former, this.#opened)) this.#light(former, false)
    this.#light(next, true)
  }

  #press(event: MouseEvent, cell: Coord): void {
    if (isContextClick(event) || isViewEventDisabled(event)) return
    this.#close()
    const bound = this.hot.isReadonly() ? null : this.#findBound(event, cell)
    if (!bound) return
    disableViewEvent(event)
    event.stopPropagation()
    this.#opened = cell
    this.#light(cell, true)
    const { row, col } = cell
    this.hot.getUIBridge().editor.filter.show(this.getView().toPageBound(bound), { row, col })
  }

  #close(): void {
    const former = this.#opened
    this.#opened = null
    if (!isSameCell(former, this.#hovered)) this.#light(former, false)
  }

  /** The place of the filter button under the mouse, if there is one. Each column of a merged header has its own. */
  #findBound(event: MouseEvent, { row, col }: Coord): Bound<ViewPx> | null {
    const isButton = this.getSheet()?.getFilterPlugin()?.hasDropdown(row, col)
    if (!isButton || this.getWorkbook()!.isHistoryMode()) return null
    const view = this.getView()
    const cell = view.getRangeViewBound({ from: { row, col }, to: { row, col } })
    const bound = filterDropdownBound(cell, this.hot.getZoomLevel())
    return isInside(view.getViewPoint(event), bound) ? bound : null
  }

  #light(cell: Coord | null, isLit: boolean): void {
    if (cell) this.getView().renderer.redrawFilterDropdown(cell.row, cell.col, isLit)
  }
}
