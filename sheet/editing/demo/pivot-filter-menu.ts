import type { Bound } from '../../grid/geometry.ts'
import type { WorkbookAction } from '../action/workbook-action.ts'
import type { EditingDataBridge } from '../bridge/editing-data-bridge.ts'

interface FilteredField {
  readonly tableId: string
  /** Null for all fields of the axis */
  readonly fieldId: string | null
  readonly axis: 'row' | 'col' | 'page' | 'data'
}

/** A box to tick for each item of the fields. Each tick filters at once. */
export class PivotFilterMenu {
  readonly #element = document.createElement('div')
  readonly #action: WorkbookAction
  readonly #bridge: EditingDataBridge

  constructor(action: WorkbookAction, bridge: EditingDataBridge) {
    this.#action = action
    this.#bridge = bridge
    this.#element.className = 'filter-menu'
    // One that closes by itself would do so with the click that opens it.
    this.#element.popover = 'manual'
    document.body.append(this.#element)
    document.addEventListener('pointerdown', ({ target }) => {
      if (!this.#element.contains(target as Node)) this.#element.hidePopover()
    })
  }

  async show({ x, y, width, height }: Bound, field: FilteredField): Promise<void> {
    const table = await this.#bridge.getPivotTable(field.tableId)
    const fields = (field.axis !== 'data' && table?.fields?.[field.axis]) || []
    const ids = field.fieldId ? [field.fieldId] : fields.map(one => one.fieldId)
    const lists = await Promise.all(ids.map(id => this.#createList(field.tableId, id)))
    this.#element.replaceChildren(...lists)
    Object.assign(this.#element.style, { left: `${x + width}px`, top: `${y + height}px` })
    this.#element.showPopover()
  }

  async #createList(tableId: string, fieldId: string): Promise<HTMLElement> {
    const table = await this.#bridge.getPivotTable(tableId)
    const { pivotFields } = await this.#bridge.getPivotFieldNames(tableId)
    const names = await this.#bridge.getPivotFieldItemNames(tableId, fieldId)
    const items = table?.pivotFields?.find(({ id }) => id === fieldId)?.items ?? []
    const list = document.createElement('fieldset')
    const legend = document.createElement('legend')
    legend.textContent = pivotFields.find(({ id }) => id === fieldId)?.name ?? ''
    const boxes = names.map(({ name }, at) => {
      const box = document.createElement('input')
      Object.assign(box, { type: 'checkbox', value: name, checked: !items[at]?.hidden })
      return box
    })
    const labels = boxes.map(box => {
      const label = document.createElement('label')
      label.append(box, box.value)
      return label
    })
    list.append(legend, ...labels)
    list.addEventListener('change', () => {
      const value = boxes.filter(box => box.checked).map(box => box.value)
      void this.#action.setPivotFieldFilter(tableId, fieldId, { type: 'value', value })
    })
    return list
  }
}
