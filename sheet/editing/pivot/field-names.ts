import type { PivotSorting, PivotValue } from '../../pivot/pivot-json.ts'
import { sortPivotItems } from '../../pivot/table/field-items.ts'
import type { PivotTable } from '../../pivot/table/pivot-table.ts'
import { pivotValueText } from '../../pivot/values/pivot-value.ts'

export interface ItemName extends PivotValue {
  readonly name: string
}

/** The names as labels show them, so with the suffixes of fields that use these */
export interface PivotFieldNames {
  readonly pivotFields: readonly {
    readonly id: string
    readonly name: string
    readonly suffix: string
  }[]
  readonly dataFields: readonly { readonly id: string; readonly name: string }[]
}

/** How items are sorted by their names. True is "asc", and false is "manual": as the field shows them. */
export type ItemSorting = boolean | PivotSorting['type']

/** The items of a field, with what people call them; none for a field that the table doesn't have */
export function listItemNames(
  table: PivotTable,
  fieldId: string,
  sorting: ItemSorting = false,
): ItemName[] {
  const field = table.pivotFields.find(({ id }) => id === fieldId)
  if (!field) return []
  const order = sorting === true ? 'asc' : sorting
  const isSorted = order && order !== 'manual'
  const items = isSorted ? sortPivotItems(field.items, order) : field.items
  const missing = table.locale.getText('default_missing_item_label')
  return items.map(item => {
    const { type, value, caption } = item
    return { type, value, name: caption ?? pivotValueText(item, missing) }
  })
}

export function listFieldNames({ pivotFields, dataFields }: PivotTable): PivotFieldNames {
  return {
    pivotFields: pivotFields.map(field => {
      return { id: field.id, name: field.getName(), suffix: field.getSuffix() }
    }),
    dataFields: dataFields.map(({ id, name }) => ({ id, name })),
  }
}
