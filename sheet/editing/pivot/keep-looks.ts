import { isEqual, pick } from 'es-toolkit'
import { fieldAttrs, PivotField } from '../../pivot/table/pivot-field.ts'
import type { PivotTable } from '../../pivot/table/pivot-table.ts'
import type { Action } from '../undo/action.ts'
import { PivotCompoundAction } from '../undo/action-list.ts'
import { RemovePivotDataFieldAction, SetPivotFieldAttrAction } from '../undo/pivot-actions.ts'

/**
 * Grouping replaces the group fields of a table. Undoing that alone would bring them back without their settings,
 * names and data fields. So the loss of these is recorded as steps before the grouping: an undo, which runs
 * backwards, brings back the fields first and then what they had.
 */
export const keepLooks =
  <Command>(change: (table: PivotTable, record: Command) => Action | null) =>
  (table: PivotTable, record: Command): Action | null => {
    const { pivotFields, dataFields } = table
    const action = change(table, record)
    if (!action) return null
    const steps: Action[] = []
    const left = [...dataFields]
    for (const field of dataFields) {
      if (table.getDataField(field.id)) continue
      const at = left.indexOf(field)
      left.splice(at, 1)
      steps.push(new RemovePivotDataFieldAction(table.id, field, at))
    }
    for (const field of pivotFields) {
      const looks = listChangedLooks(table, field)
      if (looks.length > 0) steps.push(new SetPivotFieldAttrAction(table.id, field.id, looks))
    }
    return steps.length > 0 ? new PivotCompoundAction([...steps, action]) : action
  }

function listChangedLooks(table: PivotTable, old: PivotField) {
  const now = table.getPivotFieldById(old.id)
  const looks = { ...pick(old, fieldAttrs), name: old.name ?? getLostName(table, old, now) }
  const nowLooks = now ?? new PivotField(old.id, null)
  return fieldAttrs.flatMap(key => {
    return isEqual(looks[key], nowLooks[key]) ? [] : [[key, looks[key], nowLooks[key]] as const]
  })
}

/**
 * The name to give back to a group field that had none of its own. An undo names the field after its column again, but the
 * column may have had another name when the field was made. Null where both names are the same.
 */
function getLostName(
  table: PivotTable,
  { cacheField }: PivotField,
  now: PivotField | undefined,
): string | null {
  const column = table.getPivotFieldById(cacheField?.group?.base ?? '')
  if (!cacheField || !column) return null
  const isSame = now
    ? now.cacheField?.name === cacheField.name
    : cacheField.name.startsWith(column.getName(false))
  return isSame ? null : cacheField.name
}
