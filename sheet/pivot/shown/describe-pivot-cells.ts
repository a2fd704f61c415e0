/*
 * Turns positions in a pivot table into the metadata of a cell: its style, its field and axis, its
 * buttons, and what selecting or typing there affects. For a cell of the table body, the layout
 * first says what stands there, a switch on that kind picks the matching details, and these are
 * laid over the defaults together with a style. Cells of page fields skip the layout and are
 * looked up by index. Layout and styles are prepared once, when the describer is constructed, and
 * reused for each cell.
 */
import {
  defaultPivotCellMeta,
  type PivotCellMeta,
  type PivotFilterButton,
  type PivotFoldButton,
} from '../../cell/pivot-cell-meta.ts'
import { DEFAULT_PIVOT_PART_STYLES, PivotStylePart } from '../../paint/pivot-styles.ts'
import { type PivotValue, VALUES_FIELD_ID } from '../pivot-json.ts'
import { type PivotCellContent, PivotCellLayout, type PivotLabel } from './pivot-cell-layout.ts'
import { PivotStyleBuilder } from './pivot-style-builder.ts'
import type { ShownAxis } from './shown-axis.ts'
import type { ShownPivotTable } from './shown-pivot-table.ts'

/**
 * Says of each cell of a pivot table how it looks and what can be done with it. Rows and columns
 * count from its corner.
 */
export class PivotCellDescriber {
  readonly #table: ShownPivotTable
  readonly #layout: PivotCellLayout
  readonly #styles: PivotStyleBuilder

  constructor(table: ShownPivotTable) {
    this.#table = table
    this.#layout = new PivotCellLayout(table)
    // Must come after the layout is set, since the styles are built from its header height, label
    // width and height.
    this.#styles = this.#createStyles(table.row)
  }

  describeCell(row: number, col: number): PivotCellMeta {
    const { height, width } = this.#layout
    // Files may give a table more cells than its lines fill.
    if (row >= height || col >= width) return defaultPivotCellMeta
    const content = this.#layout.findContent(row, col)
    const isHeader = row < this.#layout.headerHeight
    // Style levels count from 1, and 0 means none. A column label of the outermost field has level
    // 0 in the layout and passes 1; captions, grand totals and cells below the headers pass 0.
    const level = isHeader && content && 'level' in content ? content.level + 1 : 0
    const style = this.#styles.createStyle(row, col, level)
    return {
      ...defaultPivotCellMeta,
      ...(style && { style }),
      ...(content && this.#describe(content, col)),
    }
  }

  /** The name of a page field or, beside it, what is let through. */
  describePageCell(index: number, isValue: boolean): PivotCellMeta {
    const field = this.#table.pageFields[index]
    // More page cells may be asked for than there are page fields; the surplus stays plain.
    if (!field) return defaultPivotCellMeta
    const part = isValue ? PivotStylePart.PageFieldValues : PivotStylePart.PageFieldLabels
    const style = DEFAULT_PIVOT_PART_STYLES[part]
    const meta = {
      ...defaultPivotCellMeta,
      field: field.id,
      axis: 'page' as const,
      ...(style && { style }),
    }
    if (!isValue) return { ...meta, edit: 'FieldName' }
    const item = field.getOnlyVisibleValue()
    const filterBtn = toFilterButton(field.isFiltered)
    return { ...meta, edit: 'FilterItem', filterBtn, ...(item && { item }) }
  }

  #createStyles(rows: ShownAxis): PivotStyleBuilder {
    // Only grand totals at the very end count. With lines data, data, grand, the last other line
    // is 1, so 3 - 1 - 1 gives one grand row; if all lines are grand, -1 makes the count their
    // full number.
    const last = rows.lines.findLastIndex(({ type }) => type !== 'grand')
    const { labelWidth, headerHeight, height } = this.#layout
    const styles = new PivotStyleBuilder({
      rowHeaderWidth: labelWidth,
      colHeaderHeight: headerHeight,
      rowItemCount: height - headerHeight,
      grandRowCount: rows.levelCount > 0 ? rows.lines.length - 1 - last : 0,
    })
    for (const [at, line] of rows.lines.entries()) {
      // A line has items down to its own level, so a subtotal with one item belongs to level 0 and
      // is styled as level 1. A line without items gets level -1, finds no place and is skipped.
      const level = line.items.length - 1
      const place = rows.labelPlaces[level]
      if (rows.isSubtotal(line) && place !== undefined) {
        styles.addRowSubtotal(headerHeight + at, place, level + 1)
      }
    }
    return styles
  }

  #describe(content: PivotCellContent, col: number): Partial<PivotCellMeta> {
    switch (content.kind) {
      case 'dataName': {
        // The layout gives this kind only where there is exactly one data field, so the first one
        // exists.
        const field = this.#table.dataFields[0]!.id
        return { field, rowSelect: col === 0, colSelect: true, edit: 'DataFieldName' }
      }
      case 'caption':
        return describeCaption(content.axis, content.isShown)
      case 'grand': {
        const { axis, line, isFirst } = content
        const isRow = axis.name === 'row'
        // The caption can't be edited where the line is missing, in later cells of the label, or
        // where the axis holds the values field.
        const canEdit = line && isFirst && axis.valuesLevel < 0
        return {
          rowSelect: isRow && isFirst,
          colSelect: isRow || isFirst,
          edit: canEdit ? 'GrandTotalCaption' : null,
        }
      }
      case 'beside':
        return { field: content.axis.fieldIds[content.level]!, axis: content.axis.name }
      case 'value':
        // These count from the first value cell, not the table's corner: with two header rows and
        // one label column, cell (3, 1) arrives as (1, 0).
        return this.#describeValue(content.row, content.col)
      default:
        return this.#describeLabel(content)
    }
  }

  #describeLabel({
    kind,
    axis,
    line,
    level,
    indent,
    isRepeated,
    isShown,
  }: PivotLabel): Partial<PivotCellMeta> {
    const isRow = axis.name === 'row'
    const isValues = level === axis.valuesLevel
    const field = axis.fields[level]
    // At the values level this is a place among the data fields, elsewhere a shared index. A null
    // item, as between a folded item and its data field, becomes -1.
    const sharedIndex = line.items[level] ?? -1
    const item = isValues ? this.#getDataName(sharedIndex) : field?.getValue(sharedIndex)
    // Repeated labels get no button, so an item that spans several lines can be folded only from
    // its first.
    const canFold = line.type === 'data' && !isRepeated && axis.canFold(level)
    const hasLabel = isValues || item !== undefined
    return {
      field: axis.fieldIds[level]!,
      axis: axis.name,
      indent,
      foldBtn: canFold ? toFoldButton(field?.isFolded(sharedIndex) ?? false) : 'None',
      rowSelect: isRow,
      colSelect: isRow || hasLabel,
      edit: chooseEdit({
        isValues,
        isSubtotal: kind === 'subtotal',
        hasValuesField: axis.valuesLevel >= 0,
        showsLabel: hasLabel && isShown,
      }),
      ...(item && { item }),
    }
  }

  /** The values field has the data fields for items. */
  #getDataName(index: number): PivotValue | undefined {
    const name = this.#table.dataFields[index]?.name
    return name === undefined ? undefined : { type: 'string', value: name }
  }

  #describeValue(row: number, col: number): Partial<PivotCellMeta> {
    const { row: rows, col: cols, dataFields } = this.#table
    // The row line is asked before the column line. With a single data field neither needs to name
    // one, and index 0 is used; with several, a cell whose lines name none gets no field.
    const index = rows.lines[row]?.dataField ?? cols.lines[col]?.dataField
    if (dataFields.length === 0 || (dataFields.length > 1 && index === undefined)) return {}
    return { field: dataFields[index ?? 0]?.fieldId ?? null, axis: 'data' }
  }
}

function describeCaption(axis: ShownAxis, isShown: boolean): Partial<PivotCellMeta> {
  const meta = { axis: axis.name, colSelect: !isShown }
  if (!isShown) return { ...meta, edit: null }
  // With nothing but the values field on the axis there is nothing to filter, so this returns
  // before a filter button is added.
  if (axis.hasOnlyValues()) return { ...meta, field: VALUES_FIELD_ID, edit: 'ValuesCaption' }
  const edit = axis.name === 'row' ? 'RowHeaderCaption' : 'ColumnHeaderCaption'
  return { ...meta, filterBtn: toFilterButton(axis.isFiltered()), edit }
}

function toFilterButton(isFiltered: boolean): PivotFilterButton {
  return isFiltered ? 'Filtered' : 'Normal'
}

function toFoldButton(isFolded: boolean): PivotFoldButton {
  // Names what a click does, not the present state, unlike the filter button.
  return isFolded ? 'Unfold' : 'Fold'
}

interface LabelTraits {
  /** It names a data field. */
  readonly isValues: boolean
  readonly isSubtotal: boolean
  /** The axis has the values field. */
  readonly hasValuesField: boolean
  /**
   * False for a repeated label that is left blank and for an item whose value isn't found, so
   * neither can be renamed.
   */
  readonly showsLabel: boolean
}

/** What is changed when a person types into a label */
function chooseEdit({
  isValues,
  isSubtotal,
  hasValuesField,
  showsLabel,
}: LabelTraits): PivotCellMeta['edit'] {
  // Checked first, so a subtotal line whose last level is the values field still edits the data
  // field's name.
  if (isValues) return 'DataFieldName'
  if (isSubtotal) return hasValuesField ? null : 'SubtotalCaption'
  return showsLabel ? 'ItemName' : null
}
