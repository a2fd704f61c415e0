import { childElement, childrenNamed, descendant, type XmlElement } from '../../xml/xml-element.ts'
import type { ColorSource } from '../color/read-color.ts'
import type { ChartConfigJson, LegendPosition } from './chart-json.ts'
import { childValue, isOn, readNumber } from './child-values.ts'
import { readTextStyle } from './read-chart-text.ts'
import { readGround } from './read-ground.ts'

type Legend = ChartConfigJson['legend']

const sides: readonly LegendPosition[] = ['l', 't', 'b']

/** Reads `c:legend`. */
export function readLegend(legend: XmlElement | undefined, source: ColorSource): Legend {
  if (!legend) return { hidden: true }
  const position = childValue(legend, 'c:legendPos') ?? 'r'
  const textStyle = readTextStyle(childElement(legend, 'c:txPr'), source)
  const leftOut = childrenNamed(legend, 'c:legendEntry')
    .filter(entry => isOn(entry, 'c:delete'))
    .map(entry => readNumber(childValue(entry, 'c:idx')) ?? -1)
  return {
    position: sides.find(side => side === position) ?? 'r',
    isCentered: position === 'l' || position === 'r' || undefined,
    place: readPlace(legend),
    isOver: isOn(legend, 'c:overlay') || undefined,
    leftOut: leftOut.length > 0 ? leftOut : undefined,
    ...readGround(legend, source),
    textStyle,
  }
}

function readPlace(legend: XmlElement): Legend['place'] {
  const manual = descendant(legend, 'c:layout', 'c:manualLayout')
  const [left, top, width, height] = ['c:x', 'c:y', 'c:w', 'c:h'].map(name =>
    readNumber(childValue(manual, name)),
  )
  // Other places are distances from where it would stand by itself.
  const isFromEdge = ['c:xMode', 'c:yMode'].every(name => childValue(manual, name) === 'edge')
  if (!isFromEdge || left === undefined || top === undefined) return undefined
  return { left, top, width: width || undefined, height: height || undefined }
}
