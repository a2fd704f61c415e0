/*
 * Answers what a sheet's filter, validations, conditional formats and drawings hold, by asking the
 * plugin in charge of each. Each exported function takes the workbook first, so that
 * `EditingDataBridge` can supply it and pass on the remaining arguments. Nothing is kept between
 * calls: sheet and plugin are looked up anew, and where one is missing the optional chain falls
 * through to an empty answer such as null, `[]` or -1.
 */
import type { ConditionalFormatPlugin } from '../../features/conditional-formats/conditional-format-plugin.ts'
import type { DrawingPlugin } from '../../features/drawings/drawing-plugin.ts'
import type { FilterPlugin } from '../../features/filters/filter-plugin.ts'
import type { ValidationJson } from '../../features/validation/validation-json.ts'
import type { ValidationPlugin } from '../../features/validation/validation-plugin.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import type { Workbook } from '../../model/workbook/workbook.ts'
import type { Coord } from '../../range/coord.ts'
import { SheetRange } from '../../range/sheet-range.ts'
import type { Matrix } from '../../shared/matrix.ts'
import { mapRange } from './cell-queries.ts'

/* The filters, rules and drawings of a sheet. A sheet that doesn't exist has none. */

export const findFilters = (workbook: Workbook, id: string) =>
  workbook.getSheetById(id)?.getPlugin('orliFilter') as FilterPlugin | undefined

const findValidations = (workbook: Workbook, id: string) =>
  workbook.getSheetById(id)?.getPlugin('orliValidation') as ValidationPlugin | undefined

const findFormats = (workbook: Workbook, id: string) =>
  workbook.getSheetById(id)?.getPlugin('orliConditionalFormat') as
    | ConditionalFormatPlugin
    | undefined

const findDrawings = (workbook: Workbook, id: string) =>
  workbook.getSheetById(id)?.getPlugin('orliDrawingController') as DrawingPlugin | undefined

export function getActiveFilterData(workbook: Workbook, id: string) {
  const plugin = findFilters(workbook, id)
  const filter = plugin?.getFilterJSON()
  if (!filter?.range) return null
  return { id: filter.id, range: filter.range, activeId: plugin?.getActiveId() }
}

/**
 * Gives the range back unchanged where there is no filter plugin or it finds nothing.
 */
export function getAutoFilterRange(workbook: Workbook, id: string, range: SheetRange): SheetRange {
  const found = findFilters(workbook, id)?.getAutoFilterRange(range.toArray())
  if (!found) return range
  const grown = SheetRange.fromArray([...found])
  // The merge plugin may still widen what the filter found; a sheet without that plugin keeps the
  // found range.
  return workbook.getSheetById(id)?.getMergePlugin()?.expandSelection(grown) ?? grown
}

export function getRangeValidId(
  workbook: Workbook,
  id: string,
  from: Coord,
  to: Coord,
): Matrix<string | null> {
  const validations = findValidations(workbook, id)
  // Cells without a rule give null, and so does each cell where the sheet has no validations at
  // all.
  return mapRange(from, to, (row, col) => validations?.getCellValidation(row, col)?.id ?? null)
}

/** The id of a rule with the same settings */
export function checkExistValidation(
  workbook: Workbook,
  id: string,
  json: FeatureJson,
  ranges: readonly SheetRange[],
): string | null {
  const validations = findValidations(workbook, id)
  const rule = validations?.getValidationFromJson(json as ValidationJson, ranges)
  if (!validations || !rule) return null
  const existing = validations.checkExistValid(rule) ?? null
  // The rule was built from the JSON just for this comparison, so it is destroyed once the
  // matching id, or null, has been read.
  rule.destroy()
  return existing
}

export function createListRangeItems(
  workbook: Workbook,
  id: string,
  validId: string,
  row: number,
  col: number,
) {
  const rule = findValidations(workbook, id)?.getValidation(validId)
  return rule?.createListRangeItems(row, col) ?? []
}

export const getCfJSONById = (workbook: Workbook, id: string, cfId: string) =>
  findFormats(workbook, id)?.findCfJSON(cfId)

/**
 * `??` replaces just a missing result, so index 0 stays 0 and doesn't turn into -1.
 */
export const getCfIndexById = (workbook: Workbook, id: string, cfId: string): number =>
  findFormats(workbook, id)?.findIndexById(cfId) ?? -1

/**
 * An unknown chart gives null just as an unknown sheet does.
 */
export const getChartPosition = (workbook: Workbook, id: string, chartId: string) =>
  findDrawings(workbook, id)?.getChartById(chartId)?.getPosition() ?? null

export function getImagesJSON(workbook: Workbook, id: string): readonly object[] {
  const images = findDrawings(workbook, id)?.getImages() ?? []
  return images.map(image => image.getJSON())
}
