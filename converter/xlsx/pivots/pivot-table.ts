import {
  type AxisFieldJson,
  type PivotFieldJson,
  type PivotLineJson,
  type PivotLocationJson,
  type PivotTableJson,
  VALUES_FIELD_ID,
} from '#sheet/pivot/pivot-json.ts'
import { readFlag } from '../../drawing/read-values.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { type Area, readArea } from '../area.ts'
import { dataFieldId, fieldId } from './pivot-cache.ts'

export interface TablePlace {
  readonly id: string
  readonly sheetId: string
  readonly cacheId: string
}

/**
 * The items of a field in the order of the table, by which its lines name them. Each is an index into the values of
 * the cache, or undefined for a subtotal.
 */
type FieldItems = readonly (number | undefined)[]

export function readPivotTable(
  root: XmlElement,
  { id, sheetId, cacheId }: TablePlace,
): PivotTableJson | undefined {
  const location = childElement(root, 's:location')?.attributes
  const area = readArea(location?.ref)
  if (!location || !area) return undefined
  const fieldElements = childrenNamed(childElement(root, 's:pivotFields'), 's:pivotField')
  const items = fieldElements.map(listItems)
  const row = readAxis(childElement(root, 's:rowFields'))
  const col = readAxis(childElement(root, 's:colFields'))
  const pageFields = childrenNamed(childElement(root, 's:pageFields'), 's:pageField')
  const pagesByField = new Map(pageFields.map(page => [Number(page.attributes.fld), page]))
  const hasOnlyValues = col.length === 1 && col[0] === valuesField
  return {
    id,
    cacheId,
    location: placeTable(sheetId, area, pageFields.length, Number(location.rowPageCount)),
    pivotFields: fieldElements.map((field, index) => readField(field, pagesByField.get(index))),
    fields: {
      row: row.map(toAxisField),
      col: col.map(toAxisField),
      page: pageFields.map(({ attributes }) => toAxisField(Number(attributes.fld))),
      data: childrenNamed(childElement(root, 's:dataFields'), 's:dataField').map(
        ({ attributes }, index) => ({
          id: dataFieldId(index),
          ...toAxisField(Number(attributes.fld)),
        }),
      ),
    },
    rowItems: readLines(childElement(root, 's:rowItems'), row, items, area.bottom - area.top + 1),
    colItems: readLines(childElement(root, 's:colItems'), col, items, area.right - area.left + 1),
    styles: {
      // A second row above the data only says "Values".
      ...(hasOnlyValues && { showValuesRow: Number(location.firstDataRow) > 1 }),
      // Only the older layout has a second row there without any field along the columns.
      ...(col.length === 0 && Number(location.firstDataRow) > 1 && { isClassic: true }),
    },
  }
}

/** How files name the field that stands for the data fields. */
const valuesField = -2

function toAxisField(index: number): AxisFieldJson {
  return { fieldId: index === valuesField ? VALUES_FIELD_ID : fieldId(index) }
}

function readAxis(list: XmlElement | undefined): number[] {
  return childrenNamed(list, 's:field').map(({ attributes }) => Number(attributes.x))
}

function listItems(field: XmlElement): FieldItems {
  return childrenNamed(childElement(field, 's:items'), 's:item').map(({ attributes: { x } }) =>
    x === undefined ? undefined : Number(x),
  )
}

function readField(field: XmlElement, page: XmlElement | undefined): PivotFieldJson {
  const { compact = '1', outline = '1' } = field.attributes
  const chosen = page?.attributes.item
  const items = childrenNamed(childElement(field, 's:items'), 's:item')
  return {
    // Only in an outline do labels share a column.
    compact: readFlag(compact) && readFlag(outline),
    items: items.flatMap(({ attributes: { x, h, sd = '1' } }, place) => {
      if (x === undefined) return []
      const isHidden = readFlag(h) || (chosen !== undefined && Number(chosen) !== place)
      const isFolded = !readFlag(sd)
      return {
        sharedIndex: Number(x),
        ...(isHidden && { hidden: true }),
        ...(isFolded && { folded: true }),
      }
    }),
  }
}

/** Numbers in all lines of an axis. A few letters of a file can repeat a line of any length. */
const mostLineItems = 10_000_000

/**
 * What the rows or columns of a table show, of which it has `length`. A line of the file says how many items it has in
 * common with the line before (`r`), then names the others (`x`). `i` is the place of its data field.
 */
function readLines(
  list: XmlElement | undefined,
  axis: readonly number[],
  items: readonly FieldItems[],
  length: number,
): PivotLineJson[] {
  const hasValues = axis.includes(valuesField)
  const lines = childrenNamed(list, 's:i').slice(0, length)
  if (lines.length * axis.length > mostLineItems) return []
  let former: readonly number[] = []
  return lines.map((line): PivotLineJson => {
    const { t = 'data', r = '0', i = '0' } = line.attributes
    const dataField = hasValues ? { dataField: Number(i) } : undefined
    if (t === 'grand') return { type: t, items: [], ...dataField }
    const key = former.slice(0, Number(r))
    for (const { attributes } of childrenNamed(line, 's:x').slice(0, axis.length - key.length)) {
      const place = Number(attributes.v ?? 0)
      const field = axis[key.length]!
      // -1 leaves the label empty: the file names an item that isn't there.
      key.push(field === valuesField ? place : (items[field]?.[place] ?? -1))
    }
    former = key
    return { type: t, items: key, ...dataField }
  })
}

/** The name of a page field, its value, and an empty column before the next ones */
const pageFieldCols = 3

/** Page fields stand above the table, an empty row between, in columns of so many rows. */
function placeTable(
  sheetId: string,
  { top, left, bottom, right }: Area,
  pageCount: number,
  rowPageCount: number,
): PivotLocationJson {
  const height = rowPageCount >= 1 ? Math.min(Math.trunc(rowPageCount), pageCount) : pageCount
  const first = top - 1 - height
  const pageRanges = []
  for (let at = 0, col = left; at < pageCount && first >= 0; at += height, col += pageFieldCols) {
    const last = first + Math.min(height, pageCount - at) - 1
    pageRanges.push({ from: { row: first, col }, to: { row: last, col: col + 1 } })
  }
  const coord = { row: top, col: left }
  return { sheetId, coord, range: { from: coord, to: { row: bottom, col: right } }, pageRanges }
}
