/*
 * Chooses the action for a text typed into a pivot table's cell by the cell's `edit` kind.
 * Captions of the whole table are settled first, and the remaining kinds need a field. Undefined
 * means that nothing was started, be it for want of a table, a field, a known kind or the action's
 * method.
 */
import type { PivotCellMeta } from '../../cell/pivot-cell-meta.ts'
import type { GridAction } from '../../grid/grid-action.ts'

type Renaming = Promise<boolean> | undefined

/** A text that is typed into a cell of a pivot table renames, moves or filters what the cell names. */
export function renamePivotCell(action: GridAction, meta: PivotCellMeta, text: string): Renaming {
  const { tableId, field, edit } = meta
  if (!tableId) return undefined
  switch (edit) {
    case 'GrandTotalCaption':
      return action.setPivotCellAsGrandTotalCaption?.(tableId, text)
    case 'ColumnHeaderCaption':
      return action.setPivotCellAsColumnHeaderCaption?.(tableId, text)
    case 'RowHeaderCaption':
      return action.setPivotCellAsRowHeaderCaption?.(tableId, text)
    default:
      // The checked `tableId` and `field` are put in again, so that their types exclude null.
      return field ? renameField(action, { ...meta, tableId, field }, text) : undefined
  }
}

function renameField(
  action: GridAction,
  { tableId, field, axis, item, edit }: FieldMeta,
  text: string,
): Renaming {
  switch (edit) {
    case 'ItemName':
      return action.setPivotCellAsItemName?.(tableId, field, item, text)
    case 'FieldName':
      return action.setPivotCellAsFieldName?.(tableId, field, axis ?? null, text, false)
    case 'ValuesCaption':
      // Shares its method with 'FieldName'; the last argument tells the two apart.
      return action.setPivotCellAsFieldName?.(tableId, field, axis ?? null, text, true)
    case 'DataFieldName':
      return action.setPivotCellAsDataFieldName?.(tableId, field, item, text)
    case 'FilterItem':
      return action.setPivotCellAsFilterItem?.(tableId, field, item, text)
    case 'SubtotalCaption':
      return action.setPivotCellAsSubtotalCaption?.(tableId, field, item, text)
    default:
      return undefined
  }
}

type FieldMeta = PivotCellMeta & { readonly tableId: string; readonly field: string }
