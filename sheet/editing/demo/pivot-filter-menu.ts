/*
 * Builds one tick list for each requested pivot field and shows them together in a popup at the
 * given place. The table, its field names and its items are read from the bridge on each opening,
 * and a changed tick goes out through the action as a value filter.
 */
import type { Bound, EditingDataBridge, WorkbookAction } from '../../index.ts'
import { createTickList, FilterPopup } from './filter-popup.ts'

export interface FilteredField {
  readonly tableId: string
  /** Null for all fields of the axis */
  readonly fieldId: string | null
  readonly axis: 'row' | 'col' | 'page' | 'data'
}

/** Offers the items of a pivot table's fields. */
export class PivotFilterMenu {
  readonly #popup = new FilterPopup()
  readonly #action: WorkbookAction
  readonly #bridge: EditingDataBridge

  constructor(action: WorkbookAction, bridge: EditingDataBridge) {
    this.#action = action
    this.#bridge = bridge
  }

  async show(place: Bound, field: FilteredField): Promise<void> {
    const table = await this.#bridge.getPivotTable(field.tableId)
    // The data axis, an unknown table or an axis without fields gives an empty list, so a null
    // fieldId then leads to a popup without lists.
    const fields = (field.axis !== 'data' && table?.fields?.[field.axis]) || []
    const ids = field.fieldId ? [field.fieldId] : fields.map(one => one.fieldId)
    const lists = await Promise.all(ids.map(id => this.#createList(field.tableId, id)))
    this.#popup.show(place, lists)
  }

  async #createList(tableId: string, fieldId: string): Promise<HTMLElement> {
    const table = await this.#bridge.getPivotTable(tableId)
    const { pivotFields } = await this.#bridge.getPivotFieldNames(tableId)
    // Asked for unsorted, they have the order of the stored items.
    const names = await this.#bridge.getPivotFieldItemNames(tableId, fieldId)
    const stored = table?.pivotFields?.find(({ id }) => id === fieldId)?.items ?? []
    const title = pivotFields.find(({ id }) => id === fieldId)?.name ?? ''
    // Names and stored items are paired by position: if the second of three is hidden, the ticks
    // are true, false, true. A name without a stored item counts as ticked.
    const items = names.map(({ name }, at) => ({ text: name, isTicked: !stored[at]?.hidden }))
    return createTickList(title, items, value => {
      // The filter gets the texts of all boxes still ticked, not just the one that changed.
      void this.#action.setPivotFieldFilter(tableId, fieldId, { type: 'value', value })
    })
  }
}
