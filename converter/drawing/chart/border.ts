import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { cssColor } from '../color/paint-color.ts'
import type { ColorSource } from '../color/read-color.ts'
import { findFill } from '../read-fill.ts'
import { readLine } from '../read-line.ts'
import { readPx, readShare } from '../read-values.ts'
import type { DrawnLine } from './automatic-look.ts'
import type { ChartBorderJson, LineStyleJson } from './chart-json.ts'
import { unseen } from './chart-paint.ts'

/** px; a thinner line can hardly be seen, and a wider one covers others */
const leastWidth = 0.8
const mostWidth = 20

const noBorder: DrawnLine = { paint: unseen, width: 0 }

/** The line around what `c:spPr` describes: 0 px wide for none, undefined where the file says nothing of it. */
export function readBorder(
  properties: XmlElement | undefined,
  source: ColorSource,
): DrawnLine | undefined {
  const own = childElement(properties, 'a:ln')
  if (!findFill(own)) return undefined
  const line = readLine(own, source)
  return line ? { paint: line, width: roundWidth(line.width) } : noBorder
}

export function toBorder({ paint, width }: DrawnLine): Partial<ChartBorderJson> {
  return width ? { borderColor: cssColor(paint), borderWidth: width } : {}
}

/** A line by itself: thin and black where the file says nothing of it. */
export function readThinLine(
  properties: XmlElement | undefined,
  source: ColorSource,
): Partial<ChartBorderJson & Pick<LineStyleJson, 'type'>> {
  const line = readBorder(properties, source)
  if (!line) return { borderColor: '#000000', borderWidth: 1 }
  const type = readDash(childElement(properties, 'a:ln'))
  return { ...toBorder(line), ...(type !== 'solid' && { type }) }
}

const roundWidth = (width: number): number =>
  Math.round(Math.max(leastWidth, Math.min(mostWidth, width)) * 10) / 10

/** Reads how `a:ln` is drawn; `usualWidth` is in px. */
export function readLineStyle(line: XmlElement | undefined, usualWidth: number): LineStyleJson {
  const width = line?.attributes.w === undefined ? usualWidth : readPx(line.attributes.w)
  const isDrawn = findFill(line)?.name !== 'a:noFill'
  return {
    type: readDash(line),
    width: isDrawn ? roundWidth(width) : 0,
    cap: line?.attributes.cap === 'rnd' ? 'round' : undefined,
  }
}

function readDash(line: XmlElement | undefined): LineStyleJson['type'] {
  const custom = childElement(line, 'a:custDash')
  if (custom) return readOwnDash(custom)
  const dash = childElement(line, 'a:prstDash')?.attributes.val ?? 'solid'
  if (dash === 'solid') return 'solid'
  if (/DashDot/i.test(dash)) return 'dashDot'
  return dash === 'dot' || dash === 'sysDot' ? 'dot' : 'dash'
}

/** Strokes up to so many widths of the line are dots. */
const longestDot = 2

/** The pattern that comes nearest to a file's own. */
function readOwnDash(custom: XmlElement): LineStyleJson['type'] {
  const lengths = childrenNamed(custom, 'a:ds').map(({ attributes }) => readShare(attributes.d))
  if (!lengths.length) return 'solid'
  const dots = lengths.filter(length => length <= longestDot).length
  if (dots === lengths.length) return 'dot'
  return dots ? 'dashDot' : 'dash'
}
