import { isRecord } from '#common/is-record.ts'
import type { ChartSeriesJson } from '#office/drawing/chart/chart-json.ts'
import type { Unchecked } from '#office/drawing/chart/values.ts'
import type { Sheet } from '../../model/cells/sheet.ts'
import type { FeatureJson } from '../../model/workbook/snapshot.ts'
import { RangeAddress } from '../../syntax/range-address.ts'

/** The series of a chart as its JSON has them */
export function listStoredSeries({ plotArea }: FeatureJson): Unchecked<ChartSeriesJson>[] {
  const listed = isRecord(plotArea) && Array.isArray(plotArea.series) ? plotArea.series : []
  return listed.map(one => (isRecord(one) ? one : {}))
}

/** The ranges that a series names for its categories, its name or its values */
export function readSeriesRanges(text: unknown, sheet: Sheet): RangeAddress[] {
  return typeof text === 'string' ? RangeAddress.createRanges(text, sheet) : []
}
