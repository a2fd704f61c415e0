import { descendant, type XmlElement } from '../../xml/xml-element.ts'
import type { ChartPlotPlaceJson } from './chart-json.ts'
import { childValue, readNumber } from './child-values.ts'

/** The place that a file gives the plot area; undefined where the chart finds it by itself. */
export function readPlotPlace(plot: XmlElement): ChartPlotPlaceJson | undefined {
  const place = descendant(plot, 'c:layout', 'c:manualLayout')
  const [left, top, width, height] = ['c:x', 'c:y', 'c:w', 'c:h'].map(name =>
    readNumber(childValue(place, name)),
  )
  if (left === undefined || top === undefined) return undefined
  if (!width || !height || width < 0 || height < 0) return undefined
  const isInner = childValue(place, 'c:layoutTarget') === 'inner' || undefined
  return { left, top, width, height, isInner }
}
