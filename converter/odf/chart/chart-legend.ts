/*
 * Turns a legend into `c:legend`, with its side, the place it was moved to, its ground and the
 * look of its text. What it leaves out is told by number, so `listLeftOut` must count series and
 * slices just as they are numbered in the plot.
 */
import { makeElement, value } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { DrawingParts } from '../drawing/drawing-parts.ts'
import type { Properties } from '../properties.ts'
import { makeLegendLayout } from './chart-layout.ts'
import { blackLines, makeGround } from './chart-look.ts'
import type { ChartPlot } from './chart-plot.ts'
import { makeTextLook } from './chart-text.ts'
import { listPoints } from './own-points.ts'

const legendPlaces: ReadonlyMap<string, string> = new Map([
  ['start', 'l'],
  ['top', 't'],
  ['bottom', 'b'],
])

const usualLegend: Properties = new Map([...blackLines, ['draw:fill-color', '#ffffff']])

/** Writes `chart:legend`. */
export function makeLegend(legend: XmlElement, plot: ChartPlot, parts: DrawingParts): XmlElement {
  // Only the side counts: `top-start` gives `top` and so `t`. `end`, a missing position and
  // unknown sides all become `r`.
  const [side = ''] = (legend.attributes['chart:legend-position'] ?? 'end').split('-')
  const isMoved = legend.attributes['style:legend-expansion'] === 'custom'
  return makeElement('c:legend', {}, [
    value('c:legendPos', legendPlaces.get(side) ?? 'r'),
    isMoved ? makeLegendLayout(legend, plot) : undefined,
    ...listLeftOut(plot).map(at =>
      makeElement('c:legendEntry', {}, [value('c:idx', at), value('c:delete', 1)]),
    ),
    makeGround(legend, plot.styles, parts, usualLegend),
    makeTextLook(plot.lookOf(legend), plot.styles),
  ])
}

/** The places of the series, or of the slices of a pie, that the legend leaves out. */
function listLeftOut({ series, isRound, hasFirstInFront, styles }: ChartPlot): number[] {
  const isLeftOut = ({ attributes }: XmlElement) => attributes['loext:hide-legend'] === 'true'
  if (!isRound) {
    // `makeGroups` counts the series of such a chart from the last one on.
    const listed = hasFirstInFront ? series.toReversed() : series
    // Numbered after the turning round: of three series, a hidden first one is left out as 2.
    return listed.flatMap((one, at) => (isLeftOut(one) ? [at] : []))
  }
  // The slices are taken from the first series alone; without one, nothing is left out.
  const points = series[0] ? [...listPoints(series[0], styles)] : []
  return points.flatMap(({ idx, element }) => (isLeftOut(element) ? [idx] : []))
}
