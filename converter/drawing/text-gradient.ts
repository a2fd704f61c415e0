import type { MarkJson } from '../document-json.ts'
import { round } from '../round.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { cssColor, toShare } from './color/paint-color.ts'
import type { ColorSource } from './color/read-color.ts'
import { readPaint } from './read-fill.ts'

/** The colours of letters that have several. */
export interface TextGradient {
  /** as the engine's mark has them: "#ff0000 0%,#0000ff 100%" */
  readonly stops: string
  readonly deg: number
}

/** Letters whose colours are no more opaque than this are seen by their outline, and their gradient is left out. */
const opacityOfOutlined = 0.5

/** Undefined for colours that run from a point outwards: those of letters hardly show it. */
export function readTextGradient(
  fill: XmlElement | undefined,
  source: ColorSource,
): TextGradient | undefined {
  const paint = readPaint(fill, source)
  if (!paint || !('blend' in paint) || paint.opacity <= opacityOfOutlined) return undefined
  const { blend } = paint
  if (blend.kind !== 'gradient' || blend.focus || blend.stops.length < 2) return undefined
  const stops = blend.stops.map(stop => `${cssColor(stop)} ${round(toShare(stop.at) * 100)}%`)
  return { stops: stops.join(','), deg: blend.deg }
}

export const gradientMark = ({ stops, deg }: TextGradient): MarkJson => ({
  _: 'text_gradient',
  value: stops,
  deg,
})
