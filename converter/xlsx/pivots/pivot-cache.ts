import { toCalendarDay } from '#common/days.ts'
import type {
  CacheFieldJson,
  PivotCacheJson,
  PivotSource,
  PivotValue,
} from '#sheet/pivot/pivot-json.ts'
import { readFlag } from '../../drawing/read-values.ts'
import { readStoredTime } from '../../stored-time.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'

/** Labels come from the placed fields alone; the others may have a value for each row of the data. */
export function readPivotCache(
  id: string,
  root: XmlElement | undefined,
  placedFields: ReadonlySet<string>,
  findSource: (source: XmlElement['attributes']) => PivotSource | undefined,
): PivotCacheJson {
  const worksheet = childElement(childElement(root, 's:cacheSource'), 's:worksheetSource')
  const source = worksheet && findSource(worksheet.attributes)
  const fields = childrenNamed(childElement(root, 's:cacheFields'), 's:cacheField')
  return {
    id,
    ...(source && { source }),
    fields: fields.map((field, index) => ({
      id: fieldId(index),
      ...readOrigin(field),
      ...(placedFields.has(fieldId(index)) && readItemsOf(field, index)),
    })),
  }
}

function readOrigin({ attributes }: XmlElement): Partial<CacheFieldJson> {
  const { name, databaseField = '1' } = attributes
  return { ...(name && { name }), ...(!readFlag(databaseField) && { fromData: false }) }
}

function readItemsOf(field: XmlElement, index: number): Partial<CacheFieldJson> {
  const group = childElement(field, 's:fieldGroup')
  const groupItems = childElement(group, 's:groupItems')
  return {
    sharedItems: { items: readItems(childElement(field, 's:sharedItems')) },
    ...(groupItems && {
      group: {
        base: fieldId(Number(group?.attributes.base ?? index)),
        // Also for dates: the type only says how groups are worked out anew, and these come with their items.
        type: childElement(group, 's:rangePr') ? ('number' as const) : ('manual' as const),
        items: readItems(groupItems),
      },
    }),
  }
}

export function fieldId(index: number): string {
  return `f${index}`
}

/** `index` is the place among the fields that the table sums up. */
export function dataFieldId(index: number): string {
  return `data-${index}`
}

/** Where the field stands among those of the data, and among those of each table */
export function placeOfField(id: string): number {
  return Number(id.slice(1))
}

export function readItems(list: XmlElement | undefined): PivotValue[] {
  return list ? elements(list).map(readItem) : []
}

export function readItem({ name, attributes: { v = '' } }: XmlElement): PivotValue {
  if (name === 's:n') return { type: 'number', value: Number(v) || 0 }
  if (name === 's:b') return { type: 'boolean', value: readFlag(v) }
  if (name === 's:e') return { type: 'error', value: v }
  if (name === 's:m') return { type: 'missing', value: null }
  if (name === 's:d') return { type: 'datetime', value: readDay(v) }
  return { type: 'string', value: v }
}

/** Pivot tables count days as a calendar does, cells don't: see `toCalendarDay`. */
export function readDay(text: string): number {
  return toCalendarDay(readStoredTime(text) || 0)
}
