/*
 * Opens a popup with the values of one filtered column and turns the user's choice into a value
 * condition. The sheet, its filter and the ticks are read anew at each opening, while the popup
 * itself is kept and used again.
 */
import type { Bound, Coord, FilterPlugin, WorkbookAction } from '../../index.ts'
import { createTickList, FilterPopup } from './filter-popup.ts'

/** Offers the values of a column, of which the filter leaves those that are ticked. */
export class ColumnFilterMenu {
  readonly #popup = new FilterPopup()
  readonly #action: WorkbookAction

  constructor(action: WorkbookAction) {
    this.#action = action
  }

  show(place: Bound, { row, col }: Coord): void {
    const sheet = this.#action.dataBridge.getWorkbook().getCurrentSheet()!
    const plugin = sheet.getFilterPlugin() as FilterPlugin | undefined
    const { id, range } = plugin?.getActiveFilterJSON() ?? {}
    if (!plugin || !id || !range) return
    const shown = new Set<string>()
    // The filter's first row holds the titles, so a range over rows 0 to 5 is read from 1 to 5.
    for (let line = range[0] + 1; line <= range[2]; line++) {
      // A value gets its tick if at least one row with it is still shown. Cells without text count
      // as ''.
      if (!sheet.isFilteredRow(line)) shown.add(sheet.getCellTextDesc(line, col)?.v ?? '')
    }
    const texts = [...(plugin.getColValues(col)?.value ?? [])]
    const items = texts.map(text => ({ text, isTicked: shown.has(text) }))
    const title = sheet.getCellTextDesc(row, col)?.v ?? ''
    const list = createTickList(title, items, value => {
      void this.#action.setFilter(sheet.sheetId, id, col, { type: 'value', value })
    })
    this.#popup.show(place, [list])
  }
}
