import type { XmlElement } from '../../xml/xml-element.ts'
import type { ChartConfigJson } from './chart-json.ts'
import { childValue, readNumber } from './child-values.ts'
import type { PlotGroup } from './plot-group.ts'

type BarSpacing = Pick<ChartConfigJson, 'gapWidth' | 'overlap' | 'gapWidth2' | 'overlap2'>

/** Bars on the second axis stand before the others, with widths of their own. */
export function readBarSpacing(groups: readonly PlotGroup[]): BarSpacing {
  const bars = groups.filter(({ kind }) => kind === 'bar')
  const [first] = bars
  if (!first) return {}
  const { gapWidth, overlap } = spacingOf(first)
  const second = spacingOf(bars.find(({ axis2 }) => axis2 !== first.axis2) ?? first)
  return {
    gapWidth,
    overlap: overlap || undefined,
    gapWidth2: second.gapWidth === gapWidth ? undefined : second.gapWidth,
    overlap2: second.overlap === overlap ? undefined : second.overlap,
  }
}

const spacingOf = ({ element }: PlotGroup) => ({
  gapWidth: readGapWidth(element),
  overlap: readNumber(childValue(element, 'c:overlap')) ?? 0,
})

const usualGap = 150

/** The gap between the bars or boxes of two categories, in % of their width */
export const readGapWidth = (element: XmlElement): number =>
  Math.max(0, readNumber(childValue(element, 'c:gapWidth')) ?? usualGap)
