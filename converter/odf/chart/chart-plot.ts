import { mostSeries } from '#office/drawing/chart/chart-json.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'
import { chartLook } from './chart-look.ts'

/** What the parts of a chart ask about it as a whole. */
export class ChartPlot {
  /** `chart:chart` */
  readonly chart: XmlElement
  /** such as "chart:bar"; series may be of other kinds */
  readonly kind: string | undefined
  /** `chart:plot-area` */
  readonly area: XmlElement | undefined
  readonly series: readonly XmlElement[]
  readonly styles: OdfStyles

  constructor(chart: XmlElement, styles: OdfStyles) {
    this.chart = chart
    this.kind = chart.attributes['chart:class']
    this.area = childElement(chart, 'chart:plot-area')
    this.series = childrenNamed(this.area, 'chart:series').slice(0, mostSeries)
    this.styles = styles
  }

  /** The axis with this name, such as "primary-x". Some programs write "primary-X". */
  axis(name: string): XmlElement | undefined {
    return childrenNamed(this.area, 'chart:axis').find(
      ({ attributes }) => attributes['chart:name']?.toLowerCase() === name,
    )
  }

  lookOf(element: XmlElement | undefined): Properties {
    return chartLook(element, this.styles)
  }

  /** Whether the plot says so, or its first series. */
  isOn(key: string): boolean {
    return (this.lookOf(this.area).get(key) ?? this.lookOf(this.series[0]).get(key)) === 'true'
  }

  /** It is a pie or a ring, without axes. */
  get isRound(): boolean {
    return /circle|ring/.test(this.kind ?? '')
  }

  /** How its series stand on each other, as modern files name it. */
  get grouping(): string {
    if (this.isOn('chart:percentage')) return 'percentStacked'
    return this.isOn('chart:stacked') ? 'stacked' : 'standard'
  }

  /** Of areas that aren't stacked, the first one hides the others. */
  get hasFirstInFront(): boolean {
    const isArea = ({ attributes }: XmlElement) =>
      (attributes['chart:class'] ?? 'chart:area') === 'chart:area'
    return this.kind === 'chart:area' && this.series.every(isArea) && this.grouping === 'standard'
  }
}
