import type { Coord } from '../../range/coord.ts'
import { coordToLabel } from '../../syntax/coord-labels.ts'
import type { PivotCacheField } from '../cache/pivot-cache-field.ts'
import {
  type AxisFieldJson,
  type PivotAxesJson,
  type PivotAxisName,
  type PivotFieldJson,
  VALUES_FIELD_ID,
} from '../pivot-json.ts'
import { comparePivotValues } from '../values/pivot-value.ts'
import type { FieldAxes } from './field-layout.ts'
import { manualSorting, PivotField } from './pivot-field.ts'

export interface PivotTableContent {
  readonly pivotFields: readonly PivotFieldJson[]
  readonly fields: Required<PivotAxesJson>
}

/** What a table has before its fields are built anew. */
interface FormerTable {
  readonly pivotFields: readonly PivotField[]
  readonly dataFields: FieldAxes['data']
  getAxisFields<Name extends PivotAxisName>(axis: Name): FieldAxes[Name]
}

/**
 * The fields of a table over a cache that has got other fields or values. A field that was there before
 * keeps its place and its looks. `sourceFrom` is the header of the first column. The items of the fields in
 * `resetIds` come as in the cache again.
 */
export function buildPivotFieldsFromCache(
  cacheFields: readonly PivotCacheField[],
  sourceFrom: Readonly<Coord>,
  table?: FormerTable,
  resetIds: ReadonlySet<string> = new Set(),
): PivotTableContent {
  const former = new Map((table?.pivotFields ?? []).map(field => [field.id, field]))
  const fields = cacheFields.map(cacheField => {
    const old = former.get(cacheField.id)
    // Those that are left at the end are gone from the cache.
    former.delete(cacheField.id)
    if (!old) return createPivotField(cacheField)
    const field = carryOver(old, cacheField)
    if (!resetIds.has(old.id)) field.takeItems(old)
    return field
  })
  nameApart(fields, sourceFrom)

  const data = (table?.dataFields ?? []).filter(({ fieldId }) => !former.has(fieldId))
  const removed = new Set(former.keys())
  if (data.length < 2) removed.add(VALUES_FIELD_ID)
  const keep = <Entry extends AxisFieldJson>(entries: readonly Entry[] = []) =>
    entries.filter(({ fieldId }) => !removed.has(fieldId))
  for (const field of fields) {
    const { fieldId } = field.sorting
    if (fieldId !== null && !data.some(({ id }) => id === fieldId)) field.sorting = manualSorting
  }
  return {
    pivotFields: fields.map(field => field.toJSON()),
    fields: {
      row: keep(table?.getAxisFields('row')),
      col: keep(table?.getAxisFields('col')),
      page: keep(table?.getAxisFields('page')),
      data,
    },
  }
}

function createPivotField(cacheField: PivotCacheField): PivotField {
  const field = new PivotField(cacheField.id, cacheField, { numFmt: cacheField.numFmt || null })
  const { group } = cacheField
  const isManualGroup = group?.type === 'manual' && group.base !== null
  // Other groups come in the order of their bounds.
  if (isManualGroup || (cacheField.fromData && !cacheField.usingGroupItems())) {
    field.items = [...field.items].sort((a, b) => comparePivotValues(a, b))
  }
  return field
}

function carryOver(old: PivotField, cacheField: PivotCacheField): PivotField {
  const looks = { ...old.toJSON(), items: [], numFmt: cacheField.numFmt || old.numFmt }
  return new PivotField(cacheField.id, cacheField, looks)
}

/** Fields of one name get the cell of their header added to it. */
function nameApart(fields: readonly PivotField[], sourceFrom: Readonly<Coord>): void {
  const keys = fields.map(field => field.getName().toLowerCase())
  const counts = new Map<string, number>()
  for (const key of keys) counts.set(key, (counts.get(key) ?? 0) + 1)
  for (const [at, field] of fields.entries()) {
    if (counts.get(keys[at]!) === 1) continue
    const header = coordToLabel({ row: sourceFrom.row, col: sourceFrom.col + at })
    field.name = `${field.getName()} (${header})`
  }
}
