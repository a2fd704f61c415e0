import type { Extent } from '#office/drawing/chart/value-extent.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { ChartJson, ChartSeriesJson } from './chart-json.ts'
import { alignToRow } from './chart-table.ts'
import { childValue, readNumber } from './child-values.ts'
import type { ReadSeries } from './read-series.ts'

/**
 * Gives the bubbles of each series their sizes, in the columns in which the table has their values.
 * `group` is the `c:bubbleChart`.
 */
export function sizeBubbles(
  series: readonly ReadSeries[],
  { data, config, ...rest }: ChartJson,
  group: XmlElement,
): ChartJson {
  const scale = (readNumber(childValue(group, 'c:bubbleScale')) ?? 100) / 100
  // The size is that of the bubble's width, or else of its area.
  const isDiameter = childValue(group, 'c:sizeRepresents') === 'w'
  let largest = 0
  for (const { sizes = [] } of series)
    for (const size of sizes) largest = Math.max(largest, size ?? 0)
  const shareOf = (size: number | null | undefined) => {
    // Points without sizes are alike; those of negative ones aren't shown.
    const share = size == null || !largest ? 1 : Math.max(0, size) / largest
    return Math.round((isDiameter ? share : Math.sqrt(share)) * scale * 1e3) / 1e3
  }
  const sized = config.plotArea.series.map((one, at): ChartSeriesJson => {
    const { values, sizes = [] } = series[at]!
    const shares = values.map((_, place) => shareOf(sizes[place]))
    return { ...one, pointSizes: alignToRow(shares, values, data[at + 1]!) }
  })
  return { ...rest, data, config: { ...config, plotArea: { ...config.plotArea, series: sized } } }
}

/** left free on either side, as a share of the distance between the outermost values */
const roomForBubbles = 1 / 8

/** An extent with room for the bubbles at its ends. */
export function widenExtent(extent: Extent | undefined): Extent | undefined {
  if (!extent) return undefined
  const margin = (extent.high - extent.low) * roomForBubbles
  return { low: extent.low - margin, high: extent.high + margin }
}
