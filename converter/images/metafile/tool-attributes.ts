import { short } from './outline.ts'
import type { SvgDrawing } from './svg-drawing.ts'
import { type Brush, invisibleStyle, type Pen } from './tools.ts'

/** Lines and gaps in widths of the line, by the number that pens of all metafiles have for the kind of their dashes */
export const usualDashes: ReadonlyMap<number, readonly number[]> = new Map([
  [1, [3, 1]],
  [2, [1, 1]],
  [3, [3, 1, 1, 1]],
  [4, [3, 1, 1, 1, 1, 1]],
  [7, [1, 1]],
])

/** The width of a line. The finest are always a pixel wide, as the picture is mostly drawn smaller than its device was. */
export const widthAttributes = (px: number): string =>
  px <= 1 ? ' stroke-width="1" vector-effect="non-scaling-stroke"' : ` stroke-width="${short(px)}"`

/** How SVG has lines that are drawn with a pen. `scale` is px in a unit of the drawing. */
export function strokeAttributes(pen: Pen, scale: number): string {
  const { color, width, style } = pen
  if ((style & 0xf) === invisibleStyle) return ''
  const pixels = Math.abs(width) * scale
  const cap = ['round', 'square', 'butt'][(style >> 8) & 3] ?? 'round'
  const join = ['round', 'bevel', 'miter'][(style >> 12) & 3] ?? 'round'
  const dash =
    pen.dashes?.map(length => short(length * scale)) ??
    usualDashes.get(style & 0xf)?.map(length => short(length * Math.max(pixels, 1)))
  return (
    ` stroke="${color}"${widthAttributes(pixels)}` +
    ` stroke-linecap="${dash ? 'butt' : cap}" stroke-linejoin="${join}"` +
    (dash ? ` stroke-dasharray="${dash.join(' ')}"` : '')
  )
}

/** Lines in a square of 8 pixels. */
const hatches = ['M0 4H8', 'M4 0V8', 'M0 0L8 8', 'M0 8L8 0', 'M0 4H8M4 0V8', 'M0 0L8 8M0 8L8 0']

/** What patterns take from the drawing that they are in. */
export interface PatternLook {
  readonly textColor: string
  readonly backgroundColor: string
  /** Otherwise hatches let through what is below. */
  readonly isOpaque: boolean
  /** px of the device in one of the pattern */
  readonly pointSize: number
}

/** What an area's `fill` says. */
export function fillOf(brush: Brush, look: PatternLook, drawing: SvgDrawing): string {
  const { color, hatch, tile, dots } = brush
  const { textColor, backgroundColor, pointSize } = look
  if (tile) return drawing.definePattern(tile, pointSize, drawing.imageElement(tile))
  if (dots) {
    const ground = `<path d="M0 0H${dots.width}V${dots.height}H0z" fill="${backgroundColor}"/>`
    const points = `<path d="${dots.path}" fill="${textColor}"/>`
    return drawing.definePattern(dots, pointSize, ground + points)
  }
  const lines = hatch === undefined ? undefined : hatches[hatch]
  if (!lines || color === null) return color ?? 'none'
  const ground = look.isOpaque ? `<path d="M0 0H8V8H0Z" fill="${backgroundColor}"/>` : ''
  const size = { width: 8, height: 8 }
  return drawing.definePattern(size, pointSize, `${ground}<path d="${lines}" stroke="${color}"/>`)
}
