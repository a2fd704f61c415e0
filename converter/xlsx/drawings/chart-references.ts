import type { ChartConfigJson, ChartSeriesJson } from '../../drawing/chart/chart-json.ts'
import { readPlaces } from '../../drawing/chart/read-cache.ts'
import { isReversed } from '../../drawing/chart/series-order.ts'
import {
  childElement,
  childrenNamed,
  descendant,
  elements,
  ownText,
  type XmlElement,
} from '../../xml/xml-element.ts'

/** The cells that a series takes its name, categories and values from. */
export type SeriesReferences = Pick<ChartSeriesJson, 'tx' | 'cat' | 'val'>

/** In the order of the chart's series. */
export function readSeriesReferences(
  space: XmlElement,
  config: ChartConfigJson,
): SeriesReferences[] {
  const references = seriesIn(space)
    .map((series, index) => {
      const order = Number(childElement(series, 'c:order')?.attributes.val ?? index)
      const tx = referenceIn(series, 'c:tx')
      const cat = referenceIn(series, 'c:cat') ?? referenceIn(series, 'c:xVal')
      const val = referenceIn(series, 'c:val') ?? referenceIn(series, 'c:yVal')
      const references: SeriesReferences = { tx, cat, val }
      return { order, references }
    })
    .sort((a, b) => a.order - b.order)
    .map(one => one.references)
  // Trend lines follow the series, and have no cells.
  const ofAll = config.plotArea.series.map((_, at) => references[at] ?? {})
  return isReversed(config) ? ofAll.reverse() : ofAll
}

export const readTitleCell = (space: XmlElement): string | undefined => {
  const title = descendant(space, 'c:chart', 'c:title')
  return title && referenceIn(title, 'c:tx')
}

/** Whether a series of a scatter chart has no numbers across: its points stand at 1, 2, 3 and so on. */
export function countsPoints(space: XmlElement): boolean {
  return seriesIn(space).some(series => {
    const places = childElement(series, 'c:xVal')
    return places !== undefined && readPlaces(places).every(place => place === null)
  })
}

function seriesIn(space: XmlElement): XmlElement[] {
  const plot = descendant(space, 'c:chart', 'c:plotArea')
  const groups = plot ? elements(plot) : []
  return groups.flatMap(group => childrenNamed(group, 'c:ser'))
}

function referenceIn(element: XmlElement, name: string): string | undefined {
  const source = childElement(element, name)
  for (const kind of source ? elements(source) : []) {
    const formula = childElement(kind, 'c:f')
    // Several ranges stand in parentheses.
    if (formula) return ownText(formula).replace(/^\((.*)\)$/s, '$1')
  }
  return undefined
}
