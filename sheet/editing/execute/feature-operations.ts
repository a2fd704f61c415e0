import type { SheetController } from '../../model/control/sheet/sheet-controller.ts'
import type { RawPosition } from '../../model/plugin/drawing-record.ts'
import type { HiddenInfo } from '../../model/plugin/editing-plugins.ts'
import type { FilterCondition, FilterConditions } from '../../model/plugin/filter-records.ts'
import type { LinkContent } from '../../model/plugin/hyperlink-collection.ts'
import type { Axis } from '../../model/range/coord.ts'
import { RangeAddress } from '../../model/range/range-address.ts'
import { SheetRange } from '../../model/range/sheet-range.ts'
import type { FeatureJson, HyperlinkJson, RangeJson } from '../../model/workbook/snapshot.ts'
import { listOperations } from './operations.ts'

interface Filtered {
  readonly filterId: string
  readonly hiddenInfo?: HiddenInfo
}

interface FilterRanged extends Filtered {
  readonly range: RangeJson | null
  readonly conditions?: FilterConditions
}

interface Conditioned extends Filtered {
  readonly col: number
  readonly condition: FilterCondition | null
}

interface ImagePlaced {
  readonly imageId: string
  readonly position: RawPosition
}

interface ChartPlaced {
  readonly chartId: string
  readonly position: RawPosition
}

interface LinesAltered {
  readonly type: Axis
  readonly index: number
  readonly amount: number
}

const toRange = (range: RangeJson) => SheetRange.fromArray([...range])
const toRangeOrNull = (range: RangeJson | null) => range && toRange(range)

/** A label may name another sheet. One that names no cells there are gives nothing. */
function resolveLabel({ sheet }: SheetController, label: string): SheetRange | undefined {
  return RangeAddress.create(label, sheet)?.toOrliRange()
}

/** What filters, rules, drawings and links do, on the controller of their sheet */
export const featureOperations = listOperations<SheetController>([
  [
    'create_filter',
    (sheet, { range, filterId }: Filtered & { range: RangeJson }) =>
      sheet.createFilter(toRange(range), filterId),
  ],
  [
    'enable_filter',
    (sheet, { filterId, hiddenInfo }: Filtered) => sheet.enableFilter(filterId, hiddenInfo),
  ],
  [
    'disable_filter',
    (sheet, { filterId, hiddenInfo }: Filtered) => sheet.disableFilter(filterId, hiddenInfo),
  ],
  [
    'set_filter',
    (sheet, { filterId, col, condition, hiddenInfo }: Conditioned) =>
      sheet.setFilter(filterId, col, condition, hiddenInfo),
  ],
  [
    'update_filter_range',
    (sheet, { filterId, range, conditions }: FilterRanged) =>
      sheet.updateFilterRange(filterId, toRangeOrNull(range), conditions),
  ],
  [
    'create_filter_view',
    (
      sheet,
      {
        filterId,
        range,
        name,
        isPrivate,
      }: Filtered & { range: RangeJson; name: string; isPrivate: boolean },
    ) => sheet.createFilterView(filterId, toRange(range), name, isPrivate),
  ],
  ['enable_filter_view', (sheet, { filterId }: Filtered) => sheet.enableFilterView(filterId)],
  ['disable_filter_view', (sheet, { filterId }: Filtered) => sheet.disableFilterView(filterId)],
  [
    'set_filter_view_condition',
    (sheet, { filterId, col, condition }: Conditioned) =>
      sheet.setFilterViewCondition(filterId, col, condition),
  ],
  [
    'update_filter_view_name',
    (sheet, { filterId, name }: Filtered & { name: string }) =>
      sheet.updateFilterViewName(filterId, name),
  ],
  [
    'update_filter_view_range',
    (sheet, { filterId, range, conditions }: FilterRanged) =>
      sheet.updateFilterViewRange(filterId, toRangeOrNull(range), conditions),
  ],
  [
    'expand_filter_range',
    (sheet, { range }: { range: RangeJson }) => sheet.expandFilterRange(toRange(range)),
  ],
  [
    'set_active_filter_view',
    (sheet, { filterId }: Filtered) => sheet.setActiveFilterView(filterId),
  ],

  [
    'add_validation_range',
    (sheet, { validId, range }: { validId: string; range: RangeJson }) =>
      sheet.addValidRange(validId, toRange(range)),
  ],
  [
    'create_validation',
    (sheet, { validation, range }: { validation: FeatureJson; range: string }) => {
      const resolved = resolveLabel(sheet, range)
      if (resolved) sheet.createValidation(validation, resolved)
    },
  ],
  [
    'remove_validation',
    (sheet, { validId, range }: { validId: string; range: string }) => {
      const resolved = resolveLabel(sheet, range)
      if (resolved) sheet.removeValidation(validId, resolved)
    },
  ],
  [
    'remove_all_validation',
    (sheet, { range }: { range: RangeJson }) => sheet.removeAllValidation(toRange(range)),
  ],
  [
    'create_cf',
    (sheet, { cf, index }: { cf: FeatureJson; index?: number }) => sheet.addCf(cf, index),
  ],
  ['remove_cf', (sheet, { cfId }: { cfId: string }) => sheet.removeCf(cfId)],
  [
    'update_cf_ranges',
    (sheet, { cfId, ranges }: { cfId: string; ranges: string[] }) =>
      sheet.updateCfRanges(
        cfId,
        ranges.flatMap(label => resolveLabel(sheet, label) ?? []),
      ),
  ],

  [
    'insert_image',
    (sheet, { imageId, position }: ImagePlaced) => sheet.insertImage(imageId, position),
  ],
  [
    'resize_image',
    (sheet, { imageId, position }: ImagePlaced) => sheet.resizeImage(imageId, position),
  ],
  ['remove_image', (sheet, { imageId }: ImagePlaced) => sheet.removeImage(imageId)],
  [
    'insert_chart',
    (sheet, { chartId, position, chartObj }: ChartPlaced & { chartObj: FeatureJson }) =>
      sheet.insertChart(chartId, position, chartObj),
  ],
  [
    'resize_chart',
    (sheet, { chartId, position }: ChartPlaced) => sheet.resizeChart(chartId, position),
  ],
  ['remove_chart', (sheet, { chartId }: ChartPlaced) => sheet.removeChart(chartId)],
  [
    'adjust_chart',
    (sheet, { chartId, chartObj }: ChartPlaced & { chartObj: FeatureJson }) =>
      sheet.adjustChart(chartId, chartObj),
  ],
  [
    'set_chart_config',
    (sheet, { chartId, name, args }: ChartPlaced & { name: string; args: unknown }) =>
      sheet.setChartConfig(chartId, name, args),
  ],
  [
    'modify_drawings_by_insert',
    (sheet, { type, index, amount }: LinesAltered) =>
      sheet.modifyDrawingsByInsertRowCol(type, index, amount),
  ],
  [
    'modify_drawings_by_remove',
    (sheet, { type, index, amount }: LinesAltered) =>
      sheet.modifyDrawingByRemoveRowCol(type, index, amount),
  ],
  [
    'modify_drawings_by_move',
    (
      sheet,
      {
        type,
        start,
        amount1,
        amount2,
        isBackward,
      }: { type: Axis; start: number; amount1: number; amount2: number; isBackward: boolean },
    ) => sheet.modifyDrawingsByMoveRowCol(type, start, amount1, amount2, isBackward),
  ],

  ['add_internal_link', (sheet, { json }: { json: HyperlinkJson }) => sheet.addInternalLink(json)],
  [
    'update_internal_link',
    (sheet, { json }: { json: LinkContent }) => sheet.updateInternalLink(json),
  ],
  [
    'remove_internal_link',
    (sheet, { linkId }: { linkId: string }) => sheet.removeInternalLink(linkId),
  ],
])
