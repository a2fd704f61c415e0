import { mostSeries } from '#office/drawing/chart/chart-json.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import { readInteger } from '../read-values.ts'
import type { ChartKind } from './chart-json.ts'
import { childValue } from './child-values.ts'

/**
 * An attribute that marks groups from OpenDocument charts whose first series is drawn in front of the others. Office
 * programs draw the last one there, so these series come in reverse order, but their legend is still to begin with the
 * first. No file can set the attribute itself, as names in XML have no spaces.
 */
export const listedFromFront = 'listed from front'

/** One group of series that are drawn in the same way, such as `c:barChart`. */
export interface PlotGroup {
  readonly kind: ChartKind
  readonly element: XmlElement
  /** The group goes by the second axis of values. */
  readonly axis2: boolean
  /** the horizontal one, as a rule, then the one for the values */
  readonly axes: readonly (XmlElement | undefined)[]
  readonly stacking?: 'sums' | 'shares'
  /** The group has points among horizontal bars, whose values run across: so the points' x are their values. */
  readonly isTurned?: true
}

/** How each kind of chart is drawn: those that the engine lacks by the nearest one that it has. */
const kinds: ReadonlyMap<string, ChartKind> = new Map([
  ['c:barChart', 'bar'],
  ['c:bar3DChart', 'bar'],
  ['c:lineChart', 'line'],
  ['c:line3DChart', 'line'],
  ['c:stockChart', 'line'],
  ['c:radarChart', 'line'],
  ['c:areaChart', 'area'],
  ['c:area3DChart', 'area'],
  ['c:surfaceChart', 'area'],
  ['c:surface3DChart', 'area'],
  ['c:pieChart', 'pie'],
  ['c:pie3DChart', 'pie'],
  ['c:ofPieChart', 'pie'],
  ['c:doughnutChart', 'pie'],
  ['c:scatterChart', 'scatter'],
  ['c:bubbleChart', 'scatter'],
])

/** The axes of a `c:plotArea` by their ids. */
export type PlotAxes = ReadonlyMap<string | undefined, XmlElement>

export function findAxes(plot: XmlElement): PlotAxes {
  return new Map(
    elements(plot)
      .filter(({ name }) => /^c:(?:cat|val|date|ser)Ax$/.test(name))
      .map(axis => [childValue(axis, 'c:axId'), axis]),
  )
}

export function findGroups(plot: XmlElement, axes: PlotAxes): PlotGroup[] {
  let first: XmlElement | undefined
  const hasSideways = elements(plot).some(element => isSideways({ element }))
  return elements(plot).flatMap(element => {
    const isFilled = childValue(element, 'c:radarStyle') === 'filled'
    const kind = isFilled ? 'area' : kinds.get(element.name)
    if (!kind) return []
    const named = childrenNamed(element, 'c:axId').map(({ attributes }) => axes.get(attributes.val))
    const isTurned = hasSideways && kind === 'scatter' && named[0]?.name === 'c:valAx'
    const own = isTurned ? named.toReversed() : named
    // Of a scatter chart's two value axes the second one gives the height.
    const values = own.filter(axis => axis?.name === 'c:valAx').at(-1)
    first ??= values
    const grouping = childValue(element, 'c:grouping')
    return [
      {
        kind,
        element,
        axis2: values !== first,
        axes: own,
        ...(isTurned && { isTurned }),
        ...(grouping === 'stacked' && { stacking: 'sums' }),
        ...(grouping === 'percentStacked' && { stacking: 'shares' }),
      },
    ]
  })
}

/** Whether the bars are horizontal, so that the categories stand below each other. */
export const isSideways = ({ element }: Pick<PlotGroup, 'element'>): boolean =>
  childValue(element, 'c:barDir') === 'bar'

export const isBubbles = ({ element }: PlotGroup): boolean => element.name === 'c:bubbleChart'

export const hasSeries = ({ element }: PlotGroup): boolean =>
  childElement(element, 'c:ser') !== undefined

/** A `c:ser` with the group that it belongs to. */
export interface GroupedSeries {
  readonly element: XmlElement
  readonly group: PlotGroup
  /** in its group, from 0 */
  readonly position: number
}

/** The series of all groups, in the order that they have in the chart. */
export function findSeries(groups: readonly PlotGroup[]): GroupedSeries[] {
  const orderOf = ({ element, position }: GroupedSeries) =>
    readInteger(childValue(element, 'c:order') ?? String(position))
  return groups
    .flatMap(group =>
      childrenNamed(group.element, 'c:ser').map((element, position) => ({
        element,
        group,
        position,
      })),
    )
    .sort((a, b) => orderOf(a) - orderOf(b))
    .slice(0, mostSeries)
}
