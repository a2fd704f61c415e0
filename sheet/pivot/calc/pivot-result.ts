import { formatString } from '#kit/core/text/format.ts'
import type { PivotCellMeta } from '../../cell/pivot-cell-meta.ts'
import type { PivotLineJson, PivotValue } from '../pivot-json.ts'
import type { PivotCellContent, PivotCellDescriber } from '../shown/describe-pivot-cells.ts'
import type { PivotFieldItem } from '../table/field-items.ts'
import type { PivotField } from '../table/pivot-field.ts'
import type { PivotTable } from '../table/pivot-table.ts'
import { pivotValueText } from '../values/pivot-value.ts'
import type { AxisNode } from './axis-tree.ts'
import type { LineAxis, PivotCalculation } from './pivot-calculation.ts'
import { showAs } from './show-as.ts'

export interface ResultCell {
  readonly value: PivotValue['value']
  /** A number format's code, null for none. */
  readonly numFmt: string | null
  readonly meta: PivotCellMeta
}

export interface PivotResult {
  /** the body, row by row */
  readonly cells: readonly (readonly ResultCell[])[]
  /** For each page field its name and, beside it, what is let through. */
  readonly pageArea: readonly (readonly ResultCell[])[]
}

type CellText = Pick<ResultCell, 'value' | 'numFmt'>
const noText: CellText = { value: null, numFmt: null }

/** Fills the cells of a table whose lines are up to date. */
export function fillResult(calculation: PivotCalculation): PivotResult {
  const { table } = calculation
  const describer = calculation.describe()
  const texts = new CellTexts(calculation)
  const cells = Array.from({ length: describer.height }, (_, row) =>
    Array.from({ length: describer.width }, (_, col): ResultCell => {
      const { meta, content } = describer.describeCell(row, col)
      return { ...texts.read(content), meta }
    }),
  )
  return { cells, pageArea: fillPageArea(table, describer) }
}

/** Makes the text and the number of cells from what they are about. */
class CellTexts {
  readonly #calculation: PivotCalculation
  readonly #table: PivotTable
  readonly #fields: Readonly<Record<LineAxis, readonly PivotField[]>>
  /** Looked up once for each line, not for each cell. */
  readonly #rows: readonly AxisNode[]
  readonly #cols: readonly AxisNode[]
  readonly #hasTotals: readonly boolean[]

  constructor(calculation: PivotCalculation) {
    const { table } = calculation
    this.#calculation = calculation
    this.#table = table
    this.#fields = {
      row: table.getAxisPivotFields('row', true),
      col: table.getAxisPivotFields('col', true),
    }
    this.#rows = table.rowItems.map(line => calculation.findNode('row', line))
    this.#cols = table.colItems.map(line => calculation.findNode('col', line))
    this.#hasTotals = table.rowItems.map(line => calculation.hasTotals(line))
  }

  read(content: PivotCellContent | undefined): CellText {
    switch (content?.kind) {
      case 'dataName':
        return { value: this.#table.dataFields[0]!.name, numFmt: null }
      case 'caption':
        return { value: this.#readCaption(content.axis), numFmt: null }
      case 'grand':
        return { value: this.#readGrandTotal(content.line), numFmt: null }
      case 'subtotal':
      case 'item':
        return this.#readLabel(content)
      case 'value':
        return this.#readValue(content.row, content.col, content.data)
      default:
        return noText
    }
  }

  #readCaption(axis: LineAxis): string {
    const { captions, locale, valuesField } = this.#table
    const fields = this.#fields[axis]
    if (fields.length === 1 && fields[0] === valuesField) return valuesField.getName()
    return axis === 'row'
      ? (captions.rowHeader ?? locale.getText('default_row_labels_caption'))
      : (captions.colHeader ?? locale.getText('default_column_labels_caption'))
  }

  #readGrandTotal({ dataField }: PivotLineJson): string {
    const { captions, locale, dataFields } = this.#table
    return dataField === undefined
      ? (captions.grandTotal ?? locale.getText('grand_total'))
      : locale.getText('grand_total_with_data', dataFields[dataField]?.name ?? '')
  }

  #readLabel({
    kind,
    axis,
    line,
    level,
    isShown,
  }: Extract<PivotCellContent, { kind: 'item' | 'subtotal' }>): CellText {
    const { locale, dataFields } = this.#table
    const field = this.#fields[axis][level]
    const item = field?.getItemBySharedIndex(line.items[level] ?? -1)
    if (!field || !item) return noText
    const { label, value, numFmt } = displayItem(this.#table, field, item)
    if (!isShown) return { value: null, numFmt }
    if (kind === 'item') return { value, numFmt }
    const data = line.dataField === undefined ? undefined : dataFields[line.dataField]
    if (data) return { value: `${label} ${data.name}`, numFmt }
    const template = field.subtotalCaption
    const text = template
      ? formatString(template, label)
      : locale.getText('subtotal_template', label)
    return { value: text, numFmt }
  }

  #readValue(row: number, col: number, data: number): CellText {
    const field = this.#table.dataFields[data]
    const [rowNode, colNode] = [this.#rows[row], this.#cols[col]]
    // The totals of some items follow below them.
    if (!field || !rowNode || !colNode || !this.#hasTotals[row]) return noText
    return showAs(this.#calculation, field, rowNode, colNode)
  }
}

function displayItem(table: PivotTable, field: PivotField, item: PivotFieldItem) {
  const { caption, type, value } = item
  const missing = table.locale.getText('default_missing_item_label')
  const label = caption || pivotValueText(item, missing)
  const isPlain = caption === null && ['number', 'datetime', 'boolean'].includes(type)
  return { label, value: isPlain ? value : label, numFmt: field.getItemNumFmt(item) }
}

function fillPageArea(table: PivotTable, describer: PivotCellDescriber): ResultCell[][] {
  return table.getAxisPivotFields('page').map((field, at) => [
    { value: field.getName(), numFmt: null, meta: describer.describePageCell(at, false) },
    { ...readPageFilter(table, field), meta: describer.describePageCell(at, true) },
  ])
}

/** Only what is hidden item by item counts here. */
function readPageFilter({ locale }: PivotTable, field: PivotField): CellText {
  const visible = field.items.filter(({ hidden }) => !hidden)
  const [only] = visible
  const isAll = visible.length === field.items.length
  if (visible.length === 1 && only) {
    const numFmt = isAll ? field.getNumFmt() : field.getItemNumFmt(only)
    return {
      value: isAll ? locale.getText('page_filter_all') : (only.caption ?? only.value),
      numFmt,
    }
  }
  const numFmt = field.getNumFmt()
  if (isAll) return { value: locale.getText('page_filter_all'), numFmt }
  if (visible.length === 0) return { value: '', numFmt }
  return { value: locale.getText('page_filter_multi_item', visible.length), numFmt }
}
