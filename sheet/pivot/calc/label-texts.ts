/*
 * Turns the description of a header or label cell into the value and number format that the cell
 * gets. The constructor looks up the fields and items of both axes once, and `read` then picks a
 * way by the kind of content. Items keep their raw value where the format can make the text, while
 * subtotals and grand totals are always put together as text. Content of other kinds gives an
 * empty cell.
 */
import { formatString } from '#kit/core/text/format-string.ts'
import type { PivotLineJson } from '../pivot-json.ts'
import type { PivotCellContent, PivotLabel } from '../shown/pivot-cell-layout.ts'
import type { PivotLineAxis } from '../shown/shown-axis.ts'
import { indexItems, type PivotFieldItem } from '../table/field-items.ts'
import type { PivotField } from '../table/pivot-field.ts'
import type { PivotTable } from '../table/pivot-table.ts'
import { pivotValueText } from '../values/pivot-value.ts'
import { emptyCell, type ResultCell } from './result-cell.ts'

interface Level {
  readonly field: PivotField
  /** by shared index */
  readonly items: readonly (PivotFieldItem | undefined)[]
}

/** Makes the texts and numbers of captions and labels from what they are about. */
export class LabelTexts {
  readonly #table: PivotTable
  readonly #levels: Readonly<Record<PivotLineAxis, readonly Level[]>>

  /**
   * The levels are listed here once, so a table whose axis fields change afterwards needs a new
   * instance.
   */
  constructor(table: PivotTable) {
    const listLevels = (axis: PivotLineAxis) =>
      table.getAxisPivotFields(axis, true).map(field => ({ field, items: indexItems(field.items) }))
    this.#table = table
    this.#levels = { row: listLevels('row'), col: listLevels('col') }
  }

  read(content: PivotCellContent | undefined): ResultCell {
    switch (content?.kind) {
      case 'dataName':
        // Needs at least one data field in the table, or the access to its name throws.
        return { value: this.#table.dataFields[0]!.name, numFmt: null }
      case 'caption':
        if (!content.isShown) return emptyCell
        return { value: this.#readCaption(content.axis.name), numFmt: null }
      case 'grand':
        // A total may span several cells, of which just the first gets the text.
        if (!content.line || !content.isFirst) return emptyCell
        return { value: this.#readGrandTotal(content.line), numFmt: null }
      case 'subtotal':
      case 'item':
        return this.#readLabel(content)
      default:
        return emptyCell
    }
  }

  #readCaption(axis: PivotLineAxis): string {
    const { captions, locale, valuesField } = this.#table
    const levels = this.#levels[axis]
    // An axis that holds nothing but the values field is captioned with the name of that field.
    if (levels.length === 1 && levels[0]!.field === valuesField) return valuesField.getName()
    return axis === 'row'
      ? (captions.rowHeader ?? locale.getText('default_row_labels_caption'))
      : (captions.colHeader ?? locale.getText('default_column_labels_caption'))
  }

  #readGrandTotal({ dataField }: PivotLineJson): string {
    const { captions, locale, dataFields } = this.#table
    // Index 0 is a valid data field, hence the comparison with undefined instead of a test for
    // truth.
    return dataField === undefined
      ? (captions.grandTotal ?? locale.getText('grand_total'))
      : locale.getText('grand_total_with_data', dataFields[dataField]?.name ?? '')
  }

  #readLabel({ kind, axis, line, level, isShown }: PivotLabel): ResultCell {
    const { locale, dataFields } = this.#table
    const { field, items } = this.#levels[axis.name][level] ?? {}
    // `line.items` holds shared indexes by level. A line that ends before this level falls back to
    // -1, which finds no item and leads to the empty cell below.
    const item = items?.[line.items[level] ?? -1]
    if (!field || !item) return emptyCell
    const numFmt = field.getItemNumFmt(item)
    // A label that isn't shown still passes on the format of its item.
    if (!isShown) return { value: null, numFmt }
    // An empty caption counts as none here, so the text of the value takes its place.
    const label = item.caption || pivotValueText(item, locale.getText('default_missing_item_label'))
    if (kind === 'item') return { value: isPlain(item) ? item.value : label, numFmt }
    // With several data fields each has its own subtotal line: item "East" and data field "Sum"
    // give "East Sum". The subtotal caption of the field isn't used then.
    const data = line.dataField === undefined ? undefined : dataFields[line.dataField]
    if (data) return { value: `${label} ${data.name}`, numFmt }
    const template = field.subtotalCaption
    const text = template
      ? formatString(template, label)
      : locale.getText('subtotal_template', label)
    return { value: text, numFmt }
  }
}

/** The cell's format makes the text of numbers and dates. */
function isPlain({ caption, type }: PivotFieldItem): boolean {
  // A caption has to win over the value, so an item with one is written as text even if it is a
  // number.
  return caption === null && (type === 'number' || type === 'datetime' || type === 'boolean')
}
