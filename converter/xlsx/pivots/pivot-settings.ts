import {
  type AxisFieldJson,
  type DataFieldJson,
  type PivotFieldJson,
  type PivotSorting,
  type PivotTableJson,
  VALUES_FIELD_ID,
} from '#sheet/pivot/pivot-json.ts'
import { readFlag } from '../../drawing/read-values.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { dataFieldId, fieldId, placeOfField } from './pivot-cache.ts'

/** By the names that files have for them. */
const aggregations: ReadonlyMap<string, string> = new Map([
  ['average', 'avg'],
  ['count', 'countA'],
  ['countNums', 'count'],
  ['max', 'max'],
  ['min', 'min'],
  ['product', 'product'],
  ['stdDev', 'stdDev'],
  ['stdDevp', 'stdDevP'],
  ['sum', 'sum'],
  ['var', 'var'],
  ['varp', 'varP'],
])

/** How values can be shown as parts of others; files and the engine name it alike. */
export const displayTypes: ReadonlySet<string> = new Set([
  ...['normal', 'percentOfTotal', 'percentOfRow', 'percentOfCol'],
  ...['percentOfParentRow', 'percentOfParentCol', 'index'],
])

/** Ways to show values that compare them with those of an item of some field. */
const comparisons: ReadonlySet<string> = new Set(['percent', 'percentDiff', 'difference'])

const sortings: ReadonlyMap<string, 'asc' | 'desc'> = new Map([
  ['ascending', 'asc'],
  ['descending', 'desc'],
])

/** Adds to a table how its cells are worked out. */
export function addSettings(
  table: PivotTableJson,
  root: XmlElement,
  codeOf: (numberFormat: number) => string,
): PivotTableJson {
  const { attributes } = root
  const { fields = {}, pivotFields = [] } = table
  // `readPivotTable` has made one of the `pivotFields` of each, in their order, and so with the data fields below.
  const elements = childrenNamed(childElement(root, 's:pivotFields'), 's:pivotField')
  // Files say at a field whether it has totals, the engine says so at the next one within it.
  const totals = new Map([
    // The row with the totals of all columns stands at the end of the row fields, and the other way round.
    ...listTotals(fields.row ?? [], elements, attributes.colGrandTotals),
    ...listTotals(fields.col ?? [], elements, attributes.rowGrandTotals),
  ])
  const data = childrenNamed(childElement(root, 's:dataFields'), 's:dataField')
  return {
    ...table,
    pivotFields: pivotFields.map((field, at) => ({
      ...field,
      ...readFieldSettings(elements[at]!, codeOf),
      ...totals.get(fieldId(at)),
    })),
    fields: {
      ...fields,
      data: (fields.data ?? []).map((field, at) => ({
        ...readDataField(field, data[at]!, codeOf),
        ...readDisplay(data[at]!, pivotFields),
      })),
    },
    styles: { ...table.styles, ...(readFlag(attributes.gridDropZones) && { isClassic: true }) },
    captions: {
      ...(attributes.rowHeaderCaption && { rowHeader: attributes.rowHeaderCaption }),
      ...(attributes.colHeaderCaption && { colHeader: attributes.colHeaderCaption }),
      ...(attributes.grandTotalCaption && { grandTotal: attributes.grandTotalCaption }),
      ...(attributes.dataCaption && { values: attributes.dataCaption }),
    },
  }
}

type Totals = Pick<PivotFieldJson, 'subtotals' | 'subtotalTop'>

function listTotals(
  axis: readonly AxisFieldJson[],
  elements: readonly XmlElement[],
  grandTotals = '1',
): [id: string, totals: Totals][] {
  let totals: Totals = { subtotals: readFlag(grandTotals) ? 'default' : 'none' }
  return axis
    .filter(field => field.fieldId !== VALUES_FIELD_ID)
    .map(field => {
      const entry: [string, Totals] = [field.fieldId, totals]
      const outer = elements[placeOfField(field.fieldId)]
      const { defaultSubtotal = '1', subtotalTop = '1' } = outer?.attributes ?? {}
      totals = {
        subtotals: readFlag(defaultSubtotal) ? 'default' : 'none',
        subtotalTop: readFlag(subtotalTop),
      }
      return entry
    })
}

function readFieldSettings(
  element: XmlElement,
  codeOf: (numberFormat: number) => string,
): PivotFieldJson {
  const { name, outline = '1', insertBlankRow, numFmtId } = element.attributes
  const sorting = readSorting(element)
  return {
    ...(name && { name }),
    outline: readFlag(outline),
    ...(readFlag(insertBlankRow) && { blankRow: true }),
    ...(sorting && { sorting }),
    ...(numFmtId && { numFmt: codeOf(Number(numFmtId)) }),
  }
}

/** Items may be in the order of what a data field sums up for them. */
function readSorting(element: XmlElement): PivotSorting | undefined {
  const type = sortings.get(element.attributes.sortType ?? '')
  const area = childElement(childElement(element, 's:autoSortScope'), 's:pivotArea')
  const [reference] = childrenNamed(childElement(area, 's:references'), 's:reference')
  const place = childElement(reference, 's:x')?.attributes.v
  return type && { type, fieldId: place === undefined ? null : dataFieldId(Number(place)) }
}

function readDataField(
  field: DataFieldJson,
  { attributes }: XmlElement,
  codeOf: (numberFormat: number) => string,
): DataFieldJson {
  const { name, subtotal = 'sum', numFmtId } = attributes
  return {
    ...field,
    ...(name && { name }),
    aggregation: aggregations.get(subtotal) ?? 'sum',
    ...(numFmtId && { numFmt: codeOf(Number(numFmtId)) }),
  }
}

/** What can't be compared is shown as it is: left empty, it would say nothing, and as a share, a wrong thing. */
function readDisplay(
  { attributes }: XmlElement,
  fields: readonly PivotFieldJson[],
): Partial<DataFieldJson> {
  const { showDataAs = 'normal', baseField, baseItem } = attributes
  if (displayTypes.has(showDataAs)) return { displayType: showDataAs }
  const item = fields[Number(baseField)]?.items?.[Number(baseItem)]
  if (!comparisons.has(showDataAs) || !item) return { displayType: 'normal', numFmt: null }
  return {
    displayType: showDataAs,
    baseField: fieldId(Number(baseField)),
    baseItem: item.sharedIndex,
  }
}
