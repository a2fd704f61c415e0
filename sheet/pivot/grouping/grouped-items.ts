import { pivotValueKey } from '../pivot-json.ts'
import type { PivotFieldItem } from '../table/field-items.ts'
import type { PivotField } from '../table/pivot-field.ts'

/** The items of a field that is grouped, as a change keeps them for an undo. Null for a field that isn't there. */
export type GroupItems = readonly PivotFieldItem[] | null

/** Gives a field the looks and the order of items that it had before. */
export function restoreItems(field: PivotField | undefined, items: GroupItems | undefined): void {
  if (!field || !items) return
  field.updateItemAttrs(items)
  field.reorderItems(items.map(pivotValueKey))
}
