import { NumberFormatter } from '#common/number-format/number-formatter.ts'
import { shortDateOf } from '#common/short-date.ts'
import type { PivotValue } from '#sheet/pivot/pivot-json.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import { readFlag, readInteger } from '../../drawing/read-values.ts'
import { childElement, childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'
import { readArea } from '../area.ts'
import { readItems } from '../pivots/pivot-cache.ts'
import { readExtension } from '../read-extension.ts'
import { readWorkbook } from '../read-workbook.ts'
import { countTotalsRows } from '../tables/read-tables.ts'
import { cellText } from './cell-text.ts'
import type { ChartCells } from './chart-cells.ts'

/** One of the values that people choose from. */
export interface SlicerEntry {
  /** its place among all entries, of which a file may hold some only */
  readonly at: number
  readonly text: string
  readonly isChosen: boolean
}

export interface SlicerSource extends ChartCells {
  readonly package: OfficePackage
  readonly sheetPart: string
}

/** A table with the name of its sheet. */
interface PlacedTable {
  readonly sheetName: string
  readonly table: XmlElement
}

/** What the slicers of a workbook choose from. It may be large, so whoever has it keeps it for all of them. */
export interface SlicedData {
  listPivotCaches(): readonly XmlElement[]
  listTables(): readonly PlacedTable[]
}

/** Different values of a column that are listed; no drawing has room for more. */
export const mostEntries = 500

/** The entries of a pivot table, of a column in a table or of a data model, in their order. */
export function readSlicerEntries(
  cache: XmlElement,
  sliced: SlicedData,
  source: ChartCells,
): readonly SlicerEntry[] {
  const data = childElement(cache, 'x14:data')
  const tabular = childElement(data, 'x14:tabular')
  if (tabular)
    return readPivotEntries(tabular, cache.attributes.sourceName, sliced.listPivotCaches())
  const model = childElement(data, 'x14:olap')
  return model ? readModelEntries(model) : readTableEntries(cache, sliced, source)
}

function readPivotEntries(
  tabular: XmlElement,
  fieldName: string | undefined,
  pivotCaches: readonly XmlElement[],
): SlicerEntry[] {
  const { pivotCacheId, crossFilter = 'showItemsWithDataAtTop' } = tabular.attributes
  const own = pivotCaches.filter(one => idOf(one) === pivotCacheId)
  const field = (own.length ? own : pivotCaches)
    .flatMap(one => childrenNamed(childElement(one, 's:cacheFields'), 's:cacheField'))
    .find(one => one.attributes.name === fieldName)
  const groups = descendant(field, 's:fieldGroup', 's:groupItems')
  const values = readItems(groups ?? childElement(field, 's:sharedItems'))
  const items = childrenNamed(childElement(tabular, 'x14:items'), 'x14:i')
  const withoutData = items.filter(({ attributes }) => readFlag(attributes.nd))
  const ordered =
    crossFilter === 'showItemsWithDataAtTop' && withoutData.length
      ? [...items.filter(({ attributes }) => !readFlag(attributes.nd)), ...withoutData]
      : items
  return ordered.flatMap(({ attributes }, at) => {
    const value = values[readInteger(attributes.x)]
    return value ? { at, text: writeValue(value), isChosen: readFlag(attributes.s) } : []
  })
}

/** Workbooks number the caches of their pivot tables anew for slicers. */
function idOf(pivotCache: XmlElement): string | undefined {
  return readExtension(pivotCache, 'x14:pivotCacheDefinition')?.pivotCacheId
}

const formatter = new NumberFormatter()

function writeValue({ type, value }: PivotValue): string {
  if (type === 'datetime') return formatter.format(shortDateOf(), value).v
  if (type === 'boolean') return String(value).toUpperCase()
  return String(value ?? '(blank)')
}

/** A data model has its entries in levels, of which the last is shown. Files hold those that were in view. */
function readModelEntries(model: XmlElement): SlicerEntry[] {
  const chosen = new Set(
    childrenNamed(childElement(model, 'x14:selections'), 'x14:selection').map(
      ({ attributes }) => attributes.n,
    ),
  )
  // The member that stands for all has no key.
  const isAll = [...chosen].every(name => !name?.includes('.&['))
  const level = childrenNamed(childElement(model, 'x14:levels'), 'x14:level').at(-1)
  return childrenNamed(childElement(level, 'x14:ranges'), 'x14:range').flatMap(range => {
    const first = readInteger(range.attributes.startItem)
    return childrenNamed(range, 'x14:i').map(({ attributes: { n = '', c = n } }, index) => ({
      at: first + index,
      text: c,
      isChosen: isAll || chosen.has(n),
    }))
  })
}

/** The entries of a table are the different values of its column. */
function readTableEntries(
  cache: XmlElement,
  { listTables }: SlicedData,
  { cells, codeOf }: ChartCells,
): SlicerEntry[] {
  const [extension] = childrenNamed(childElement(cache, 'x14:extLst'), 's:ext')
  const column = childElement(extension, 'x15:tableSlicerCache')?.attributes
  const found = column && listTables().find(({ table }) => table.attributes.id === column.tableId)
  const area = readArea(found?.table.attributes.ref)
  const rows = found && cells.get(found.sheetName)
  if (!found || !area || !rows) return []
  const { table } = found
  const columns = childrenNamed(childElement(table, 's:tableColumns'), 's:tableColumn')
  const index = columns.findIndex(one => one.attributes.id === column.column)
  if (index === -1) return []
  const bottom = area.bottom - countTotalsRows(table)
  const values = new Map<string, string | number>()
  for (let row = area.top + 1; row <= bottom && values.size < mostEntries; row++) {
    const cell = rows[row]?.[area.left + index]
    const text = cell && cellText(cell, codeOf)
    if (text) values.set(text, typeof cell.v === 'number' ? cell.v : text)
  }
  const chosen = readChosenTexts(table, index)
  return [...values]
    .sort(([, one], [, other]) => compareValues(one, other))
    .map(([text], at) => ({ at, text, isChosen: chosen?.has(text) ?? true }))
}

const collator = new Intl.Collator()

/** As spreadsheets sort: numbers first, and texts whatever the case of their letters. */
function compareValues(one: string | number, other: string | number): number {
  if (typeof one === 'number' && typeof other === 'number') return one - other
  if (typeof one === typeof other) return collator.compare(String(one), String(other))
  return typeof one === 'number' ? -1 : 1
}

/** Undefined where the table isn't filtered by its texts in that column. */
function readChosenTexts(table: XmlElement, column: number): ReadonlySet<string> | undefined {
  const filter = childrenNamed(childElement(table, 's:autoFilter'), 's:filterColumn').find(
    ({ attributes }) => Number(attributes.colId) === column,
  )
  const texts = childrenNamed(childElement(filter, 's:filters'), 's:filter')
  return texts.length ? new Set(texts.map(({ attributes }) => attributes.val ?? '')) : undefined
}

export function readAllTables(file: OfficePackage): PlacedTable[] {
  const workbook = file.readXml(file.mainPart)
  const sheets = workbook ? readWorkbook(file, workbook).sheets : []
  return sheets.flatMap(({ part, name }) =>
    readParts(file, part, 'table').map(table => ({ sheetName: name, table })),
  )
}

export const readParts = (file: OfficePackage, part: string, type: string): XmlElement[] =>
  [...file.relationshipsOf(part).values()].flatMap(one =>
    one.type === type && !one.external ? (file.readXml(one.target) ?? []) : [],
  )
