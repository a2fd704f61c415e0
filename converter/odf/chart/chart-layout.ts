import { makeElement, value } from '../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../xml/xml-element.ts'
import { readEmu } from '../lengths.ts'
import type { ChartPlot } from './chart-plot.ts'

/** of a chart, by which rounding may have its parts reach beyond it */
const tolerance = 0.01

/** The place between the axes, as the program saw it last: texts may lie beside or above it. */
export function makePlotLayout({ chart, area }: ChartPlot): XmlElement | undefined {
  // Older programs have a name of their own for it.
  const names = ['chart:coordinate-region', 'chartooo:coordinate-region']
  const region = names.map(name => childElement(area, name)).find(Boolean)
  return makeLayout(region, chart, [value('c:layoutTarget', 'inner')])
}

/** The place of a legend that was moved there by hand */
export const makeLegendLayout = (
  legend: XmlElement,
  { chart }: ChartPlot,
): XmlElement | undefined =>
  makeLayout(legend, chart, [value('c:xMode', 'edge'), value('c:yMode', 'edge')])

/** In shares of the chart; undefined for what doesn't lie within it. */
function makeLayout(
  element: XmlElement | undefined,
  chart: XmlElement,
  mode: readonly XmlElement[],
): XmlElement | undefined {
  const { 'svg:width': width, 'svg:height': height } = chart.attributes
  const share = (name: string, whole: string | undefined) => {
    // Older programs have a name of their own for the size of a legend.
    const { [`svg:${name}`]: own, [`chartooo:${name}`]: older } = element?.attributes ?? {}
    return (readEmu(own ?? older) ?? Number.NaN) / (readEmu(whole) ?? Number.NaN)
  }
  const [x, y] = [share('x', width), share('y', height)]
  const [w, h] = [share('width', width), share('height', height)]
  const end = 1 + tolerance
  const isWithin = x >= 0 && y >= 0 && w > 0 && h > 0 && x + w <= end && y + h <= end
  if (!isWithin) return undefined
  const place = [value('c:x', x), value('c:y', y), value('c:w', w), value('c:h', h)]
  return makeElement('c:layout', {}, [makeElement('c:manualLayout', {}, [...mode, ...place])])
}
