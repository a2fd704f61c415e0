/*
 * Ties the names of commands for filters, validation, rules, drawings and internal links to calls
 * on the controller of one sheet. An entry picks fields out of the record, turns arrays or labels
 * into `SheetRange` objects where the controller takes ranges, and hands the rest on as it came.
 * The executor comes here only when `cellOperations` lacks the command, so a name present in both
 * tables would run there alone. Nothing is kept between calls, and what an entry returns is
 * dropped by `takeCommand`.
 */
import type { SheetController } from '../../model/control/sheet/sheet-controller.ts'
import type { RangeJson } from '../../model/workbook/snapshot.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import { RangeAddress } from '../../syntax/range-address.ts'
import type { Operations } from './operations.ts'

/**
 * Null goes through as null, so the controller can tell a missing range from a real one.
 * `fromArray` is then not called at all.
 */
const toRangeOrNull = (range: RangeJson | null) => range && SheetRange.fromArray(range)

/**
 * Undefined for a label that names no existing cells. Rules are for their own sheet: of a label that names another one,
 * only the rows and columns count.
 */
function resolveLabel({ sheet }: SheetController, label: string): SheetRange | undefined {
  return RangeAddress.create(label, sheet)?.toOrliRange()
}

/** What filters, rules, drawings and links do, on the controller of their sheet */
export const featureOperations: Operations<SheetController> = {
  // The range comes as an array here, not as a label, so it is converted without looking at the
  // sheet.
  create_filter: (sheet, { range, filterId }) =>
    sheet.createFilter(SheetRange.fromArray(range), filterId),
  enable_filter: (sheet, { filterId, hiddenInfo }) => sheet.enableFilter(filterId, hiddenInfo),
  disable_filter: (sheet, { filterId, hiddenInfo }) => sheet.disableFilter(filterId, hiddenInfo),
  set_filter: (sheet, { filterId, col, condition, hiddenInfo }) =>
    sheet.setFilter(filterId, col, condition, hiddenInfo),
  // The range may be null here and in `update_filter_view_range`, unlike when a filter is created,
  // hence `toRangeOrNull`.
  update_filter_range: (sheet, { filterId, range, conditions }) =>
    sheet.updateFilterRange(filterId, toRangeOrNull(range), conditions),
  expand_filter_range: (sheet, { range }) => sheet.expandFilterRange(SheetRange.fromArray(range)),
  create_filter_view: (sheet, { filterId, range, name, isPrivate }) =>
    sheet.createFilterView(filterId, SheetRange.fromArray(range), name, isPrivate),
  enable_filter_view: (sheet, { filterId }) => sheet.enableFilterView(filterId),
  disable_filter_view: (sheet, { filterId }) => sheet.disableFilterView(filterId),
  set_filter_view_condition: (sheet, { filterId, col, condition }) =>
    sheet.setFilterViewCondition(filterId, col, condition),
  update_filter_view_name: (sheet, { filterId, name }) =>
    sheet.updateFilterViewName(filterId, name),
  update_filter_view_range: (sheet, { filterId, range, conditions }) =>
    sheet.updateFilterViewRange(filterId, toRangeOrNull(range), conditions),
  set_active_filter_view: (sheet, { filterId }) => sheet.setActiveFilterView(filterId),

  add_validation_range: (sheet, { validId, range }) =>
    sheet.addValidRange(validId, SheetRange.fromArray(range)),
  // Here the range is a label. One that resolves to nothing makes the command do nothing, yet
  // `takeCommand` still answers true, because it goes by the name in the table and not by the
  // result.
  create_validation: (sheet, { validation, range }) => {
    const resolved = resolveLabel(sheet, range)
    if (resolved) sheet.createValidation(validation, resolved)
  },
  remove_validation: (sheet, { validId, range }) => {
    const resolved = resolveLabel(sheet, range)
    if (resolved) sheet.removeValidation(validId, resolved)
  },
  // Takes an array again, as `add_validation_range` does, while the two entries above take labels.
  // A record with the wrong kind isn't converted.
  remove_all_validation: (sheet, { range }) =>
    sheet.removeAllValidation(SheetRange.fromArray(range)),
  create_cf: (sheet, { cf, index }) => sheet.addCf(cf, index),
  remove_cf: (sheet, { cfId }) => sheet.removeCf(cfId),
  // Labels without cells drop out, since `flatMap` flattens the empty array to nothing: of three
  // labels with one unresolved, two ranges are left. If none resolves, the controller is still
  // called, with an empty list.
  update_cf_ranges: (sheet, { cfId, ranges }) =>
    sheet.updateCfRanges(
      cfId,
      ranges.flatMap(label => resolveLabel(sheet, label) ?? []),
    ),

  // The positions of drawings are checked by whoever places them.
  insert_image: (sheet, { imageId, position }) => sheet.insertImage(imageId, position),
  resize_image: (sheet, { imageId, position }) => sheet.resizeImage(imageId, position),
  remove_image: (sheet, { imageId }) => sheet.removeImage(imageId),
  insert_chart: (sheet, { chartId, position, chartObj }) =>
    sheet.insertChart(chartId, position, chartObj),
  resize_chart: (sheet, { chartId, position }) => sheet.resizeChart(chartId, position),
  remove_chart: (sheet, { chartId }) => sheet.removeChart(chartId),
  adjust_chart: (sheet, { chartId, chartObj }) => sheet.adjustChart(chartId, chartObj),
  set_chart_config: (sheet, { chartId, name, args }) => sheet.setChartConfig(chartId, name, args),
  modify_drawings_by_insert: (sheet, { type, index, amount }) =>
    sheet.modifyDrawingsByInsertRowCol(type, index, amount),
  modify_drawings_by_remove: (sheet, { type, index, amount }) =>
    sheet.modifyDrawingByRemoveRowCol(type, index, amount),
  modify_drawings_by_move: (sheet, { type, start, amount1, amount2, isBackward }) =>
    sheet.modifyDrawingsByMoveRowCol(type, start, amount1, amount2, isBackward),

  add_internal_link: (sheet, { json }) => sheet.addInternalLink(json),
  update_internal_link: (sheet, { json }) => sheet.updateInternalLink(json),
  remove_internal_link: (sheet, { linkId }) => sheet.removeInternalLink(linkId),
}
