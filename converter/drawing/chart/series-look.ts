import { childrenNamed } from '../../xml/xml-element.ts'
import { readBarFills } from './bar-fills.ts'
import type { SeriesLook } from './chart-json.ts'
import { transparent } from './chart-paint.ts'
import type { ChartSource } from './chart-source.ts'
import { readLineLook, readLinePieces } from './line-look.ts'
import { readPointMarkers } from './markers.ts'
import { isBubbles, type PlotGroup } from './plot-group.ts'
import { readPointColors } from './point-looks.ts'
import { readFilling, readSeriesFill, type StoredSeries } from './series-filling.ts'
import { readSliceLooks } from './slice-looks.ts'

export function readSeriesLook(series: StoredSeries, source: ChartSource): SeriesLook {
  const { element, group, values } = series
  const count = values.length
  if (isBubbles(group)) {
    return {
      marker: { symbol: 'circle' },
      ...readFilling(series, source),
      opacity: 1,
      ...readPointColors(element, count, source),
    }
  }
  switch (group.kind) {
    case 'pie':
      return readSliceLooks(element, group, count, source)
    case 'line':
      return {
        ...readLineLook(series, source),
        ...readPointMarkers(element, count, source),
        ...readLinePieces(series, source),
      }
    case 'scatter':
      return {
        ...readLineLook(series, source),
        ...readPointMarkers(element, count, source),
      }
    case 'area': {
      const paint = readSeriesFill(series, source)
      return {
        // The engine would draw the line of an area in front of the areas that hide it.
        lineStyle: { type: 'solid', width: 0 },
        ...readFilling(series, source),
        color: paint?.color ?? transparent,
        opacity: (paint?.opacity ?? 0) * (standsBehindOthers(group) ? seenThrough : 1),
        // The legend shows a square for an area. Its points have no markers.
        marker: { symbol: 'square', size: 0 },
      }
    }
    default:
      return {
        ...readFilling(series, source),
        ...readBarFills(series, source),
      }
  }
}

/** Opacity of areas that stand one behind the other in a 3D chart: drawn flat, the first would hide the others. */
const seenThrough = 0.65

const standsBehindOthers = ({ element, stacking }: PlotGroup): boolean =>
  /^c:(?:area3D|surface(?:3D)?)Chart$/.test(element.name) &&
  !stacking &&
  childrenNamed(element, 'c:ser').length > 1
