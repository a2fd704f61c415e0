/*
 * Turns a chart's legend element into the legend settings of its config. The side is always set,
 * while a manual place is added only if it counts from the edge.
 */
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import type { ColorSource } from '../color/read-color.ts'
import type { ChartConfigJson, LegendPosition } from './chart-json.ts'
import { childValue, isOn, readNumber } from './child-values.ts'
import { readManualPlace } from './manual-place.ts'
import { readTextStyle } from './read-chart-text.ts'
import { readGround } from './read-ground.ts'

type Legend = ChartConfigJson['legend']

/** Legends with any other place stand at the right, also those in the upper right corner ("tr"). */
const sides: readonly LegendPosition[] = ['l', 't', 'b']

/** Reads `c:legend`. */
export function readLegend(legend: XmlElement | undefined, source: ColorSource): Legend {
  if (!legend) return { hidden: true }
  // Kept as written, since the side alone can't tell "tr" from "r": both give 'r', but only "r"
  // sets `isCentered`.
  const position = childValue(legend, 'c:legendPos') ?? 'r'
  const textStyle = readTextStyle(childElement(legend, 'c:txPr'), source)
  // Entries without a readable index drop out; `??` keeps index 0.
  const leftOut = childrenNamed(legend, 'c:legendEntry')
    .filter(entry => isOn(entry, 'c:delete'))
    .flatMap(entry => readNumber(childValue(entry, 'c:idx')) ?? [])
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
  const place = readManualPlace(legend)
  // Other offsets are dropped, so the legend then has just its side.
  if (!place?.isFromEdge) return undefined
  const { left, top, width, height } = place
  // A size of 0 counts as none, while `left` and `top` may be 0.
  return { left, top, width: width || undefined, height: height || undefined }
}
