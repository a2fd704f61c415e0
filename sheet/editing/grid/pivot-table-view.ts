/*
 * Finds the filter or fold button under the mouse in a pivot table's cell, lights it, and acts on
 * a press: a filter button has the host show a menu, a fold button edits the table. A double click
 * on a value opens a sheet with its records, and typed text is passed on as a renaming. Hover and
 * press share one search for the button, and the edits are awaited through `whenDone`, which turns
 * a refusal into false. The hovered and the last opened button are remembered, as they decide what
 * is lit.
 */
import { filterDropdownBound } from '../../cell/dropdown-buttons.ts'
import type { PivotCellMeta } from '../../cell/pivot-cell-meta.ts'
import { foldRadius, pivotFoldButtonPosition } from '../../cell/pivot-indent.ts'
import type { Bound, ViewPx } from '../../grid/geometry.ts'
import { GridPlugin } from '../../grid/grid-plugin.ts'
import { disableViewEvent, isViewEventDisabled } from '../../grid/input/view-event.ts'
import { toCellRange } from '../../model/cells/merged-cell.ts'
import { canUsePivot } from '../../paint/cell-descs.ts'
import type { PivotValue } from '../../pivot/pivot-json.ts'
import type { Coord } from '../../range/coord.ts'
import { isContextClick } from '../../shared/context-click.ts'
import { renamePivotCell } from './rename-pivot-cell.ts'
import { isInside, isSameCell } from './same-place.ts'
import { whenDone } from './when-done.ts'

/** A button of a pivot table's cell */
type PivotButton = FilterButton | FoldButton

interface FilterButton extends Coord {
  readonly kind: 'filter'
  /**
   * In view px at the time of the search; converted to page px before the host gets it.
   */
  readonly bound: Bound<ViewPx>
  readonly tableId: string
  readonly axis: NonNullable<PivotCellMeta['axis']>
  /** Null where one button is for several fields. */
  readonly fieldId: string | null
}

interface FoldButton extends Coord {
  readonly kind: 'fold'
  readonly tableId: string
  readonly fieldId: string
  readonly item: PivotValue
  /**
   * The state before a press, which asks for the opposite.
   */
  readonly isFolded: boolean
}

/** What the mouse and typing do with the cells of pivot tables. */
export class PivotTableView extends GridPlugin {
  static override readonly pluginName = 'orliPivotTable'

  /** The button under the mouse */
  #hovered: PivotButton | null = null
  /** The button whose menu the host has shown last. It stays lit. */
  #opened: FilterButton | null = null

  override initHook(): void {
    const grid = this.hot
    grid.addHook('afterOnCellMouseOver', (_, event, cell, merged, bound) => {
      // In a merged cell the pivot data is looked up at the top left corner, as it is for a press.
      this.#hover(this.#findButton(event, merged?.getTopLeftCorner() ?? cell, bound))
    })
    // Runs before the grid handles the press, so that a press on a button can be kept from
    // selecting.
    grid.addHook('beforeOnCellMouseDown', (_, event, cell) => this.#press(event, cell))
    grid.addHook('afterOnCellDblClick', (_, _event, cell) => void this.#showRecords(cell))
    // Both are known by row and column alone. If kept, they would have cells of the next sheet
    // redrawn at the same place.
    grid.addHook('beforeHideSheet', () => {
      this.#hovered = null
      this.#opened = null
    })
  }

  /** False for what can't be renamed, or was refused. */
  async setPivotCellValue(row: number, col: number, text: string): Promise<boolean> {
    const { sheetId } = this.hot
    // An edit also ends when the workbook has already gone on to another sheet.
    const sheet = sheetId === undefined ? undefined : this.getWorkbook()?.getSheetById(sheetId)
    const meta = sheet?.getCellProperty(row, col, 'pivot')
    const action = this.hot.getAction()
    if (!meta || !action || this.hot.isReadonly()) return false
    // A cell whose text can't be renamed gives undefined here, which `whenDone` turns into false.
    return whenDone(this.hot, renamePivotCell(action, meta, text))
  }

  #press(event: MouseEvent, cell: Coord): void {
    if (isViewEventDisabled(event) || isContextClick(event)) return
    const range = toCellRange(this.getSheet(), cell)
    const bound = this.getView().getRangeViewBound(range)
    const button = this.#findButton(event, range.getTopLeftCorner(), bound)
    // Makes this very object the hovered one, which `#fold` relies on when it compares after its
    // edit.
    this.#hover(button)
    if (!button) return
    disableViewEvent(event)
    event.stopPropagation()
    if (button.kind === 'filter') this.#openMenu(button)
    else void this.#fold(button)
  }

  #openMenu(button: FilterButton): void {
    const { row, col, tableId, fieldId, axis } = button
    const former = this.#opened
    this.#opened = button
    // With the menu opened at C2 and then at B4, C2 goes dark now. Opening the same button again
    // leaves its light alone.
    if (former && !isSameCell(former, button)) this.#light(former, false)
    const place = this.getView().toPageBound(button.bound)
    const { filter } = this.hot.getUIBridge().editor
    filter.show(place, { row, col }, { tableId, fieldId, axis })
  }

  async #fold(button: FoldButton): Promise<void> {
    const { tableId, fieldId, item, isFolded } = button
    const edit = this.hot
      .getAction()
      ?.setPivotFieldItemAttr?.(tableId, fieldId, 'folded', [[item, !isFolded]])
    // Compared by identity: a later move makes a new object even for the same button, and has then
    // done its own lighting.
    if (!(await whenDone(this.hot, edit)) || this.#hovered !== button) return
    // The mouse is still there, but what it points to is drawn anew.
    this.hot.render()
    this.#light(button, true)
  }

  async #showRecords({ row, col }: Coord): Promise<void> {
    const meta = this.#getUsableMeta(row, col)
    // Labels and headers have another axis or none, so a double click there asks for no records.
    if (meta?.axis !== 'data' || !meta.tableId) return
    const edit = this.hot.getAction()?.createPivotDetailSheet?.(meta.tableId, row, col)
    const sheetId = await whenDone(this.hot, edit)
    // A refused or unavailable edit gives false, and the grid stays on its sheet.
    if (sheetId) await this.hot.setActiveSheet(sheetId)
  }

  #getUsableMeta(row: number, col: number): PivotCellMeta | null {
    const sheet = this.getSheet()
    const meta = sheet?.getCellProperty(row, col, 'pivot')
    // Null for a cell outside the tables as well as for a table that can't be used, so callers
    // need one check.
    return sheet && meta && canUsePivot(sheet, meta) ? meta : null
  }

  #findButton(event: MouseEvent, cell: Coord, bound: Bound<ViewPx>): PivotButton | null {
    const meta = this.#getUsableMeta(cell.row, cell.col)
    if (!meta?.tableId) return null
    const { tableId, axis, field, item, filterBtn, foldBtn } = meta
    const point = this.getView().getViewPoint(event)
    const { row, col } = cell
    // Tried first. A point that misses the filter button falls through, since the same cell may
    // also have a fold button.
    if (axis && filterBtn !== 'None') {
      const button = filterDropdownBound(bound, this.hot.getZoomLevel())
      if (isInside(point, button)) {
        return { kind: 'filter', row, col, bound: button, tableId, axis, fieldId: field }
      }
    }
    // Folding is an edit of one item of one field, so a cell that lacks either offers none.
    if (!field || !item || foldBtn === 'None') return null
    if (!this.#isOnFoldButton(point, cell, bound, meta.indent)) return null
    // `foldBtn` names what the button would do: 'Unfold' means that the item is folded now.
    return { kind: 'fold', row, col, tableId, fieldId: field, item, isFolded: foldBtn === 'Unfold' }
  }

  #isOnFoldButton(
    point: { readonly x: ViewPx; readonly y: ViewPx },
    { row, col }: Coord,
    bound: Bound<ViewPx>,
    indent: number,
  ): boolean {
    const zoom = this.hot.getZoomLevel()
    // The button's place depends on how the text is drawn. Without render info, top alignment and
    // a height of 0 are assumed.
    const fore = this.getView().renderer.getRenderInfo(row, col)?.foreInfo
    const textHeight = fore?.text?.getHeight() ?? 0
    const middle = pivotFoldButtonPosition(bound, indent, fore?.valign ?? 'top', textHeight, zoom)
    const reach = foldRadius * zoom
    // Tests a square around the middle, edges included. Its reach grows with the zoom: at 1.5 it
    // is half as large again.
    return Math.abs(point.x - middle.x) <= reach && Math.abs(point.y - middle.y) <= reach
  }

  /** Lit again with each move: whatever is drawn meanwhile is drawn without the light. */
  #hover(button: PivotButton | null): void {
    const former = this.#hovered
    this.#hovered = button
    // The button whose menu was opened last keeps its light when the mouse leaves it.
    const staysLit = former && this.#opened && isSameCell(former, this.#opened)
    // Goes dark before the new one is lit: where both are the same button, the other order would
    // leave it dark.
    if (former && !staysLit) this.#light(former, false)
    if (button) this.#light(button, true)
  }

  #light({ kind, row, col }: PivotButton, isLit: boolean): void {
    const { renderer } = this.getView()
    if (kind === 'filter') renderer.redrawFilterDropdown(row, col, isLit)
    else renderer.reDrawPivotFold(row, col, isLit)
  }
}
