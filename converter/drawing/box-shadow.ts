import { round } from '../round.ts'
import { type Fill, isPicture, type ShapeFigure } from './figure.ts'
import { shareUnit } from './units.ts'

/** of the shorter side, in `shareUnit`, where a file doesn't say how far corners are round */
const usualCorner = 16_667

/**
 * The radii, in px, of the corners of a figure's shadow, where that is the shadow of a plain box, as CSS draws it.
 * Undefined for figures of other forms, and for those that are seen through somewhere.
 */
export function shadowCorner({ outline, box, fill, line, softEdge }: ShapeFigure) {
  if (line?.blend || softEdge || !isOpaque(fill)) return undefined
  // Mirrored groups turn the sizes of their members negative.
  const [width, height] = [Math.abs(box.width), Math.abs(box.height)]
  switch (outline.type) {
    case 'rect':
      return { x: 0, y: 0 }
    case 'rect_round': {
      const share = Math.min(
        0.5,
        Math.max(0, (outline.adjustValues?.adj ?? usualCorner) / shareUnit),
      )
      const radius = round(Math.min(width, height) * share)
      return { x: radius, y: radius }
    }
    case 'ellipse':
      return { x: round(width / 2), y: round(height / 2) }
    default:
      return undefined
  }
}

function isOpaque(fill: Fill): boolean {
  if (!fill) return false
  if (isPicture(fill)) {
    const { crop, opacity = 1, recolorings = [] } = fill
    const fills = !crop || Math.min(crop.l, crop.t, crop.r, crop.b) >= 0
    return (
      Boolean(fill.isOpaque) &&
      fills &&
      opacity === 1 &&
      !recolorings.some(({ kind }) => kind === 'clear')
    )
  }
  if (!('blend' in fill)) return fill.opacity === 1
  const { blend } = fill
  const colors = blend.kind === 'gradient' ? blend.stops : [blend.ink, blend.ground]
  return colors.every(({ opacity }) => opacity === 1)
}
