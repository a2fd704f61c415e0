import { pivotValueKey } from '../pivot-json.ts'
import type { PivotFieldItem } from '../table/field-items.ts'
import type { PivotField } from '../table/pivot-field.ts'

/** Gives a field the looks and the order of items that it had before. */
export function restoreItems(
  field: PivotField | undefined,
  items: readonly PivotFieldItem[] | null | undefined,
): void {
  if (!field || !items) return
  field.updateItemAttrs(items)
  field.reorderItems(items.map(pivotValueKey))
}
