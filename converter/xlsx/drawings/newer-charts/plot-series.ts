import { makeElement } from '../../../xml/make-element.ts'
import { childElement, type XmlElement } from '../../../xml/xml-element.ts'
import { makeFunnel } from './funnel.ts'
import { makePareto } from './pareto.ts'
import { renamed } from './text-look.ts'
import { makeWaterfall } from './waterfall.ts'

/** What is drawn instead of the series of a newer chart. */
export interface PlottedSeries {
  readonly series: readonly XmlElement[]
  readonly isLying?: boolean
  readonly isStacked?: boolean
  /** a `cx:axis` in place of the chart's own */
  readonly across?: XmlElement
  readonly up?: XmlElement
  /** for shares, which have an axis of their own */
  readonly line?: XmlElement
  /** the places of those that the legend leaves out */
  readonly unnamed?: readonly number[]
}

/** `described` are the `cx:series`, of which `first` is the first, and `series` the `c:ser` made of them. */
export function plotSeries(
  first: XmlElement,
  {
    described,
    series,
  }: { readonly described: readonly XmlElement[]; readonly series: readonly XmlElement[] },
): PlottedSeries {
  const shares = described.find(({ attributes }) => attributes.layoutId === 'paretoLine')
  if (shares) {
    const look = childElement(shares, 'cx:spPr')
    const { columns, line } = makePareto(series[0]!, look && renamed(look, 'c:spPr'))
    return { series: [columns], line, unnamed: [1] }
  }
  switch (first.attributes.layoutId) {
    case 'waterfall':
      return { ...makeWaterfall(first, series[0]!), isStacked: true }
    case 'funnel': {
      const { series: stacks, longest } = makeFunnel(series[0]!)
      const scale = makeElement('cx:valScaling', { min: 0, max: longest || undefined })
      const up = makeElement('cx:axis', { hidden: 1 }, [scale])
      return { series: stacks, isLying: true, isStacked: true, up, unnamed: [0] }
    }
    case 'regionMap': {
      // A map has no axes that say whether they are shown: here they are, for the names of the countries.
      const axis = makeElement('cx:axis')
      return { series, isLying: true, across: axis, up: axis }
    }
    default:
      return { series }
  }
}
