/*
 * Serves a chart from a node's attributes: the constructor hands the configuration and the
 * attributes to the base class, then stores the table. Later reads of cells and of the table's
 * size go through the setting that switches rows and columns, so callers needn't know which way
 * the table is stored.
 */
import { type CellValue, createDefaultData, type DataTable, ensureData } from './chart-data.ts'
import { ChartModel, type FormatAxis } from './model.ts'
import { writeNumber } from './number-shape.ts'
import { type ExtractOptions, extractData } from './older-chart-data.ts'
import { ensureString, type JsonRecord } from './values.ts'

/** A chart of a document or a slide: its node's attributes hold the configuration and the table. */
export class ChartNodeModel extends ChartModel {
  constructor(config: unknown, attrs: JsonRecord | null = null) {
    super(config, attrs)
    // A null or missing table gives way to the default one.
    this.setRawData((attrs?.data as DataTable | null | undefined) ?? createDefaultData())
  }

  static createDefaultData(): CellValue[][] {
    return createDefaultData()
  }

  static ensureData(table: unknown): DataTable | null {
    return ensureData(table)
  }

  static extractData(config: unknown, options?: ExtractOptions): DataTable | null {
    return extractData(config, options, ChartNodeModel.translateDataValue)
  }

  static translateDataValue(value: unknown): CellValue {
    return value as CellValue
  }

  static fromNode(node: { readonly attrs: JsonRecord }): ChartNodeModel {
    return ChartNodeModel.fromAttrs(node.attrs)
  }

  static fromAttrs(attrs?: JsonRecord | null): ChartNodeModel {
    return new ChartNodeModel(attrs?.config ?? null, attrs)
  }

  override hasTooltips(): boolean {
    return false
  }

  /** In the axis' own format; else as it is. */
  override dataFormatter(value: unknown, axis: FormatAxis): string {
    const items = { x: this.ensureXAxis(), y1: this.ensureYAxis(), y2: this.ensureYAxis2() }
    // `writeNumber` returns undefined for anything but a number and for labels without a format:
    // 0.256 is "25.6%" with "0.0%", else "0.256".
    return writeNumber(value, items[axis].ensureLabel().getNumbers()) ?? ensureString(value)
  }

  /** Switched, the stored columns are the series. */
  override getData(row: number, col: number): CellValue {
    return this.getSwitchRowColumn() ? super.getData(col, row) : super.getData(row, col)
  }

  /**
   * Both counts must switch along with `getData`: 3 stored rows of 5 columns count as 5 rows, and
   * cell (4, 2) is read from stored (2, 4).
   */
  override getDataRowNumber(): number {
    return this.getSwitchRowColumn() ? super.getDataColNumber() : super.getDataRowNumber()
  }

  override getDataColNumber(): number {
    return this.getSwitchRowColumn() ? super.getDataRowNumber() : super.getDataColNumber()
  }
}
