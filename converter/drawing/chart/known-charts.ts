import type { XmlElement } from '../../xml/xml-element.ts'
import type { DrawingSource } from '../drawing-source.ts'
import type { ChartJson } from './chart-json.ts'
import type { ChartPart } from './chart-part.ts'
import { readChart } from './read-chart.ts'

interface KnownChart extends Pick<DrawingSource, 'theme' | 'aliases'> {
  readonly chart: ChartJson | undefined
}

/** by `c:chartSpace` */
const knownCharts = new WeakMap<XmlElement, KnownChart>()

/** Reads a chart once for all places that show it, and anew only where the theme around it has other colours. */
export function readKnownChart({ space, source }: ChartPart): ChartJson | undefined {
  const { theme, aliases } = source
  const known = knownCharts.get(space)
  if (known?.theme === theme && known.aliases === aliases) return known.chart
  const chart = readChart(space, source)
  knownCharts.set(space, { theme, aliases, chart })
  return chart
}
