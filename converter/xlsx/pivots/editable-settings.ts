import {
  type AxisFieldJson,
  type DataFieldJson,
  type PivotAxisName,
  type PivotCacheJson,
  type PivotFieldJson,
  type PivotTableJson,
  VALUES_FIELD_ID,
} from '#sheet/pivot/pivot-json.ts'
import { readFlag } from '../../drawing/read-values.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { readExtension } from '../read-extension.ts'
import { isChangeable } from './is-changeable.ts'
import { fieldId, placeOfField } from './pivot-cache.ts'
import { addSettings } from './pivot-settings.ts'

/** Functions by which a field may have several subtotals. Files and the engine name them alike. */
const subtotalFunctions = [
  ...['sum', 'countA', 'avg', 'max', 'min', 'product', 'count'],
  ...['stdDev', 'stdDevP', 'var', 'varP'],
]

const axisNames: ReadonlyMap<string, PivotAxisName> = new Map([
  ['axisRow', 'row'],
  ['axisCol', 'col'],
  ['axisPage', 'page'],
])

/**
 * Adds every setting that changes of a table have to keep. A table with others is marked: it has to be
 * converted first, by which it loses them.
 */
export function addEditableSettings(
  stored: PivotTableJson,
  cache: PivotCacheJson,
  root: XmlElement,
  codeOf: (numberFormat: number) => string,
): PivotTableJson {
  const table = addSettings(stored, root, codeOf)
  const { fields = {}, pivotFields = [], location } = table
  // `readPivotTable` has made one of the `pivotFields` of each, in their order, and so with the data fields below.
  const elementsOfFields = childrenNamed(childElement(root, 's:pivotFields'), 's:pivotField')
  const subtotals = new Map([
    ...listSubtotals(fields.row ?? [], elementsOfFields),
    ...listSubtotals(fields.col ?? [], elementsOfFields),
  ])
  const dataElements = childrenNamed(childElement(root, 's:dataFields'), 's:dataField')
  const [firstPages] = location.pageRanges ?? []
  const complete: PivotTableJson = {
    ...table,
    location: {
      ...location,
      ...(firstPages && { pageRowCount: firstPages.to.row - firstPages.from.row + 1 }),
    },
    pivotFields: pivotFields.map((field, at) => {
      const functions = subtotals.get(fieldId(at))
      return {
        ...field,
        ...readFieldLooks(elementsOfFields[at]!, field),
        ...(functions && { subtotals: functions }),
      }
    }),
    fields: {
      ...fields,
      // Any items of a page field may be chosen: those that aren't are marked as hidden, each by itself.
      page: (fields.page ?? []).map(page => ({ ...page, allowMultiple: true })),
      data: (fields.data ?? []).map((field, at) => {
        const column = cache.fields?.[placeOfField(field.fieldId)]
        return { ...field, ...readDataLooks(dataElements[at]!, field, column?.name) }
      }),
    },
    styles: { ...table.styles, valuesAxis: readFlag(root.attributes.dataOnRows) ? 'row' : 'col' },
  }
  const hasFilters = childElement(root, 's:filters') !== undefined
  return !hasFilters && isChangeable(complete, cache)
    ? complete
    : { ...complete, incompatible: true }
}

/** Files have the subtotals of a field at the field itself, the engine has them at the next one within it. */
function listSubtotals(
  axis: readonly AxisFieldJson[],
  fields: readonly XmlElement[],
): [id: string, functions: readonly string[]][] {
  const ids = axis.map(field => field.fieldId).filter(id => id !== VALUES_FIELD_ID)
  return ids.slice(1).flatMap((id, at): [string, readonly string[]][] => {
    const outer = fields[placeOfField(ids[at]!)]
    const functions = subtotalFunctions.filter(name =>
      readFlag(outer?.attributes[`${name}Subtotal`]),
    )
    return functions.length > 0 ? [[id, functions]] : []
  })
}

function readFieldLooks(element: XmlElement, field: PivotFieldJson): PivotFieldJson {
  const { axis = '', dataField, showAll, insertPageBreak } = element.attributes
  const isSummarised = readFlag(dataField)
  const captions = new Map(
    childrenNamed(childElement(element, 's:items'), 's:item').flatMap(({ attributes: { x, n } }) =>
      x !== undefined && n !== undefined ? [[Number(x), n] as const] : [],
    ),
  )
  return {
    axis: axisNames.get(axis) ?? (isSummarised ? 'data' : null),
    dataField: isSummarised,
    items: (field.items ?? []).map(item => {
      const caption = captions.get(item.sharedIndex)
      return { ...item, ...(caption !== undefined && { caption }) }
    }),
    ...(readFlag(showAll ?? '1') && { showAll: true }),
    ...(readFlag(insertPageBreak) && { pageBreak: true }),
    ...(readFlag(readExtension(element, 'x14:pivotField')?.fillDownLabels) && {
      repeatLabel: true,
    }),
  }
}

function readDataLooks(
  element: XmlElement,
  { name }: DataFieldJson,
  columnName = '',
): Partial<DataFieldJson> {
  const newerKind = readExtension(element, 'x14:dataField')?.pivotShowAs
  return {
    displayType: newerKind ?? element.attributes.showDataAs ?? 'normal',
    // A name of somebody's own stays when the values are summed up in another way.
    ...(name && !name.includes(columnName) && { autoName: false }),
  }
}
