/*
 * Passes edits of a sheet's features on to plugins found by name, with one call per method and no
 * state of its own. The sheet comes from the inherited StyleSetter, and the plugin is looked up
 * anew at every call, so no reference to it is held in between. Arguments go on unchecked: ranges,
 * indexes and ids must already be right. Links take another path, through the sheet's hyperlink
 * model, and so don't hang on a plugin lookup. Errors thrown by a plugin reach the caller, since
 * the optional chaining only covers a plugin that is absent.
 */
import type { RawPosition } from '../../plugin/drawing-record.ts'
import type { HiddenInfo, LineSize } from '../../plugin/editing-plugins.ts'
import type { FilterCondition, FilterConditions } from '../../plugin/filter-records.ts'
import type { LinkContent } from '../../plugin/hyperlink-collection.ts'
import type { Axis } from '../../range/coord.ts'
import type { SheetRange } from '../../range/sheet-range.ts'
import { StyleSetter } from '../../style/style-setter.ts'
import type { FeatureJson, HyperlinkJson } from '../../workbook/snapshot.ts'

/** Hands the commands for a feature to the plugin that has it. Without the plugin nothing happens. */
export class FeatureCommands extends StyleSetter {
  /**
   * Rows and columns have a resize plugin each, and both call the operation applyResizeChange, so
   * the plugin's name alone decides which axis changes.
   */
  resizeRow(from: number, to: number, size: LineSize): void {
    this.sheet.getPlugin('orliManualRowResize')?.applyResizeChange(from, to, size)
  }

  resizeColumn(from: number, to: number, size: LineSize): void {
    this.sheet.getPlugin('orliManualColumnResize')?.applyResizeChange(from, to, size)
  }

  fixedRow(count: number): void {
    this.sheet.getPlugin('orliFreezeBar')?.fixedRow(count)
  }

  fixedCol(count: number): void {
    this.sheet.getPlugin('orliFreezeBar')?.fixedCol(count)
  }

  hideRows(from: number, to: number): void {
    this.sheet.getPlugin('orliHideRowCol')?.hideRows(from, to)
  }

  showRows(from: number, to: number): void {
    this.sheet.getPlugin('orliHideRowCol')?.showRows(from, to)
  }

  hideCols(from: number, to: number): void {
    this.sheet.getPlugin('orliHideRowCol')?.hideCols(from, to)
  }

  showCols(from: number, to: number): void {
    this.sheet.getPlugin('orliHideRowCol')?.showCols(from, to)
  }

  /**
   * Three numbers stand side by side, so a swapped pair would still compile; the order must stay
   * that of the plugin's moveRow. Drawings have a call of their own, modifyDrawingsByMoveRowCol,
   * which this method doesn't make.
   */
  moveRow(
    start: number,
    amount1: number,
    amount2: number,
    isBackward: boolean,
    data?: unknown,
  ): void {
    this.sheet.getPlugin('orliManualMove')?.moveRow(start, amount1, amount2, isBackward, data)
  }

  moveCol(
    start: number,
    amount1: number,
    amount2: number,
    isBackward: boolean,
    data?: unknown,
  ): void {
    this.sheet.getPlugin('orliManualMove')?.moveCol(start, amount1, amount2, isBackward, data)
  }

  /**
   * The range comes first and the id second, the other way round from createFilterView and
   * updateFilterRange.
   */
  createFilter(range: SheetRange, filterId: string): void {
    this.sheet.getPlugin('orliFilter')?.createFilter(range, filterId)
  }

  /**
   * Gives the plugin's own answer. False also stands for a sheet without the plugin, so a caller
   * can't tell the two cases apart.
   */
  enableFilter(filterId: string, hiddenInfo?: HiddenInfo): boolean {
    return this.sheet.getPlugin('orliFilter')?.enableFilter(filterId, hiddenInfo) ?? false
  }

  disableFilter(filterId: string, hiddenInfo?: HiddenInfo): boolean {
    return this.sheet.getPlugin('orliFilter')?.disableFilter(filterId, hiddenInfo) ?? false
  }

  /**
   * A null range is passed on like any other, and conditions that are left out arrive as
   * undefined; what either means is up to the plugin.
   */
  updateFilterRange(
    filterId: string,
    range: SheetRange | null,
    conditions?: FilterConditions,
  ): void {
    this.sheet.getPlugin('orliFilter')?.updateFilterRange(filterId, range, conditions)
  }

  setFilter(
    filterId: string,
    col: number,
    condition: FilterCondition | null,
    hiddenInfo?: HiddenInfo,
  ): void {
    this.sheet.getPlugin('orliFilter')?.setFilter(filterId, col, condition, hiddenInfo)
  }

  createFilterView(filterId: string, range: SheetRange, name: string, isPrivate: boolean): void {
    this.sheet.getPlugin('orliFilter')?.createFilterView(filterId, range, name, isPrivate)
  }

  enableFilterView(filterId: string): void {
    this.sheet.getPlugin('orliFilter')?.enableFilterView(filterId)
  }

  disableFilterView(filterId: string): void {
    this.sheet.getPlugin('orliFilter')?.disableFilterView(filterId)
  }

  setFilterViewCondition(filterId: string, col: number, condition: FilterCondition | null): void {
    this.sheet.getPlugin('orliFilter')?.setFilterViewCondition(filterId, col, condition)
  }

  updateFilterViewRange(
    filterId: string,
    range: SheetRange | null,
    conditions?: FilterConditions,
  ): void {
    this.sheet.getPlugin('orliFilter')?.updateFilterViewRange(filterId, range, conditions)
  }

  updateFilterViewName(filterId: string, name: string): void {
    this.sheet.getPlugin('orliFilter')?.updateFilterViewName(filterId, name)
  }

  setActiveFilterView(filterId: string | null): void {
    this.sheet.getPlugin('orliFilter')?.setActiveFilterView(filterId)
  }

  /**
   * The plugin knows this operation as expandRangeByData, so a search for the name used here won't
   * lead to it.
   */
  expandFilterRange(range: SheetRange): void {
    this.sheet.getPlugin('orliFilter')?.expandRangeByData(range)
  }

  addValidRange(validId: string, range: SheetRange): void {
    this.sheet.getPlugin('orliValidation')?.addValidRange(validId, range)
  }

  createValidation(json: FeatureJson, range: SheetRange): void {
    this.sheet.getPlugin('orliValidation')?.createValidation(json, range)
  }

  removeValidation(validId: string, range: SheetRange): void {
    this.sheet.getPlugin('orliValidation')?.removeValidation(validId, range)
  }

  /**
   * An index of 0 goes on as 0 and one that is left out as undefined, so the plugin can tell the
   * two apart.
   */
  addCf(json: FeatureJson, index?: number): void {
    this.sheet.getPlugin('orliConditionalFormat')?.addCf(json, index)
  }

  removeCf(cfId: string): void {
    this.sheet.getPlugin('orliConditionalFormat')?.removeCf(cfId)
  }

  updateCfRanges(cfId: string, ranges: readonly SheetRange[]): void {
    this.sheet.getPlugin('orliConditionalFormat')?.updateCfRanges(cfId, ranges)
  }

  insertImage(imageId: string, position: RawPosition): void {
    this.sheet.getPlugin('orliDrawingController')?.insertImage(imageId, position)
  }

  resizeImage(imageId: string, position: RawPosition): void {
    this.sheet.getPlugin('orliDrawingController')?.resizeImage(imageId, position)
  }

  removeImage(imageId: string): void {
    this.sheet.getPlugin('orliDrawingController')?.removeImage(imageId)
  }

  insertChart(chartId: string, position: RawPosition, chartObj: FeatureJson): void {
    this.sheet.getPlugin('orliDrawingController')?.insertChart(chartId, position, chartObj)
  }

  removeChart(chartId: string): void {
    this.sheet.getPlugin('orliDrawingController')?.removeChart(chartId)
  }

  resizeChart(chartId: string, position: RawPosition): void {
    this.sheet.getPlugin('orliDrawingController')?.resizeChart(chartId, position)
  }

  adjustChart(chartId: string, chartObj: FeatureJson): void {
    this.sheet.getPlugin('orliDrawingController')?.adjustChart(chartId, chartObj)
  }

  /**
   * The args go on as one value, not spread, and being unknown they aren't checked by the compiler
   * against the name.
   */
  setChartConfig(chartId: string, name: string, args: unknown): void {
    this.sheet.getPlugin('orliDrawingController')?.setChartConfig(chartId, name, args)
  }

  /**
   * createLines in alter-lines.ts tells the hyperlink model and the pivot tables of new lines
   * itself, but makes no direct call to the drawing plugin; this is that call, as a step of its
   * own.
   */
  modifyDrawingsByInsertRowCol(axis: Axis, index: number, amount: number): void {
    this.sheet.getPlugin('orliDrawingController')?.modifyDrawingsByInsertRowCol(axis, index, amount)
  }

  /**
   * The name says Drawing where the plugin's says Drawings. The amount goes on as given, without
   * the minus sign that removeLines puts before its count for pivot tables.
   */
  modifyDrawingByRemoveRowCol(axis: Axis, index: number, amount: number): void {
    this.sheet.getPlugin('orliDrawingController')?.modifyDrawingsByRemoveRowCol(axis, index, amount)
  }

  modifyDrawingsByMoveRowCol(
    axis: Axis,
    start: number,
    amount1: number,
    amount2: number,
    isBackward: boolean,
  ): void {
    this.sheet
      .getPlugin('orliDrawingController')
      ?.modifyDrawingsByMoveRowCol(axis, start, amount1, amount2, isBackward)
  }

  groupRows(from: number, to: number): void {
    this.sheet.getPlugin('orliGroup')?.groupRows(from, to)
  }

  groupCols(from: number, to: number): void {
    this.sheet.getPlugin('orliGroup')?.groupCols(from, to)
  }

  ungroupRows(from: number, to: number): void {
    this.sheet.getPlugin('orliGroup')?.ungroupRows(from, to)
  }

  ungroupCols(from: number, to: number): void {
    this.sheet.getPlugin('orliGroup')?.ungroupCols(from, to)
  }

  updateGroup(axis: Axis, start: number, levels: readonly number[]): void {
    this.sheet.getPlugin('orliGroup')?.updateGroup(axis, start, levels)
  }

  /**
   * Takes a single flag or a list of them. Nothing here checks that such a list is as long as the
   * indexes.
   */
  setCollapse(
    axis: Axis,
    indexes: readonly number[],
    collapse: boolean | readonly boolean[],
  ): void {
    this.sheet.getPlugin('orliGroup')?.setCollapse(axis, indexes, collapse)
  }

  /**
   * Neither the length of the order nor its numbers are compared with the range here, and the
   * compiler can't check what is saved, as its type is unknown.
   */
  applyRowOrder(order: readonly number[], range: SheetRange, saved?: unknown): void {
    this.sheet.getPlugin('orliSort')?.applyRowOrder(order, range, saved)
  }

  /**
   * Links live in the same model that createLines and removeLines adapt to new and removed lines.
   * There is no optional chaining here: the model is taken to be there at every call.
   */
  addInternalLink(json: HyperlinkJson): void {
    this.sheet.getHyperlinkModel().addInternalLink(json)
  }

  updateInternalLink(json: LinkContent): void {
    this.sheet.getHyperlinkModel().updateInternalLink(json)
  }

  removeInternalLink(linkId: string): void {
    this.sheet.getHyperlinkModel().removeInternalLink(linkId)
  }
}
