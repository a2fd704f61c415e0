import type { XmlElement } from '../../xml/xml-element.ts'
import { cssColor, type PaintColor, parseHex } from '../color/paint-color.ts'
import type { ColorSource } from '../color/read-color.ts'
import type { BlendedPaint } from '../figure.ts'
import { readPaint } from '../read-fill.ts'
import type { ChartGradient } from './chart-json.ts'

/** What nobody sees, as a paint and as charts write it */
export const unseen: PaintColor = { color: '#ffffff', opacity: 0 }
export const transparent = cssColor(unseen)

/** A colour counts as white if its red, green and blue are all above this share. */
const nearlyWhite = 0.95

/** Charts draw no patterns: on white they count as their ink, as a mixture of both would be pale. */
export function readChartPaint(
  fill: XmlElement | undefined,
  source: ColorSource,
): PaintColor | BlendedPaint | undefined {
  const paint = readPaint(fill, source)
  if (!paint || !('blend' in paint)) return paint
  const { blend } = paint
  if (blend.kind !== 'pattern') return paint
  const isLight = ({ color, opacity }: PaintColor) =>
    !opacity || parseHex(color).every(part => part > nearlyWhite)
  if (isLight(blend.ground)) return blend.ink
  return isLight(blend.ink) ? blend.ground : paint
}

/** What is drawn instead of the plain colour of a paint */
export function toChartGradient(
  paint: PaintColor | BlendedPaint | undefined,
): ChartGradient | undefined {
  const blend = paint && 'blend' in paint ? paint.blend : undefined
  if (blend?.kind !== 'gradient') return undefined
  return {
    deg: blend.deg,
    stops: blend.stops.map(stop => ({ at: stop.at, color: cssColor(stop) })),
    ...(blend.focus && { focus: blend.focus }),
  }
}
