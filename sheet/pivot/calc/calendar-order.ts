import type { LocaleHelper } from '../../model/locale/locale-helper.ts'
import { manualSorting, type PivotField } from '../table/pivot-field.ts'
import type { PivotTable } from '../table/pivot-table.ts'

const englishLists = (['long', 'short'] as const).flatMap(width => {
  const [day, month] = [{ weekday: width }, { month: width }].map(
    parts => new Intl.DateTimeFormat('en', { ...parts, timeZone: 'UTC' }),
  )
  return [
    // The first day of 2023 was a Sunday.
    Array.from({ length: 7 }, (_, at) => day!.format(Date.UTC(2023, 0, 1 + at))),
    Array.from({ length: 12 }, (_, at) => month!.format(Date.UTC(2023, at, 1))),
  ]
})

/**
 * Puts the items of fields that hold nothing but names of months or weekdays into calendar order, as spreadsheet
 * programs do. An order by hand stays, except in the fields of `unlisted` (ids), whose items the file doesn't list.
 */
export function orderTableByCalendar(
  { pivotFields }: PivotTable,
  unlisted: ReadonlySet<string>,
  locale: LocaleHelper,
): void {
  for (const field of pivotFields) {
    const { type, fieldId } = field.sorting
    // Sorted by the values of a data field
    if (fieldId !== null) continue
    if (type !== 'manual' || unlisted.has(field.id)) orderByCalendar(field, locale)
  }
}

function orderByCalendar(field: PivotField, locale: LocaleHelper): void {
  const { days, months } = locale.getData()
  const lists = [
    ...englishLists,
    days.map(([abbreviation]) => abbreviation),
    days.map(([, name]) => name),
    months.map(([, abbreviation]) => abbreviation),
    months.map(([, , name]) => name),
  ]
  const { items, sorting } = field
  const words = items.filter(({ value }) => value !== null && value !== '')
  for (const list of lists) {
    const places = new Map(list.map((name, place) => [name.toLowerCase(), place]))
    const placeOf = (value: unknown) => places.get(String(value).toLowerCase())
    if (words.length < 2 || words.some(({ value }) => placeOf(value) === undefined)) continue
    const sign = sorting.type === 'desc' ? -1 : 1
    const end = list.length
    field.items = items.toSorted(
      (a, b) => sign * ((placeOf(a.value) ?? end) - (placeOf(b.value) ?? end)),
    )
    field.sorting = manualSorting
    return
  }
}
