import { mostOwnLooks } from '../../drawing/chart/chart-limits.ts'
import { childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import type { OdfStyles } from '../odf-styles.ts'
import type { Properties } from '../properties.ts'

interface OwnPoint {
  readonly idx: number
  readonly look: Properties
  readonly element: XmlElement
}

/** Points that have a style or words of their own; each element stands for as many as it says. */
export function* listPoints(series: XmlElement, styles: OdfStyles): Generator<OwnPoint> {
  let idx = 0
  for (const element of childrenNamed(series, 'chart:data-point')) {
    const { 'chart:repeated': repeated, 'chart:style-name': style } = element.attributes
    const end = Math.min(idx + (Number(repeated ?? 1) || 1), mostOwnLooks)
    const look = styles.propertiesOf('chart', style)
    const isOwn = style || element.children.length > 0
    for (; idx < end; idx++) if (isOwn) yield { idx, look, element }
    if (idx >= mostOwnLooks) return
  }
}
