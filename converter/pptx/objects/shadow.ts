import type { NodeJson } from '../../document-json.ts'
import { cssColor } from '../../drawing/color/paint-color.ts'
import { type Fill, isPicture, type ShapeFigure } from '../../drawing/figure.ts'
import { round } from '../../round.ts'
import type { TransformJson } from './transform.ts'

/** Gives a box the shadow of its figure, which the engine moves along the box's own sides. */
export function withShadow(node: NodeJson, figure: ShapeFigure): NodeJson {
  const { shadow, box } = figure
  if (!shadow) return node
  const { distance, blur } = shadow
  const { deg = 0, width, height } = node.attrs!.transform as TransformJson
  const angle = ((shadow.deg + (shadow.turns ? box.deg : 0) - deg) * Math.PI) / 180
  const corner = cornerOf(figure)
  const json = {
    x: round(distance * Math.cos(angle) * (width < 0 ? -1 : 1)),
    y: round(distance * Math.sin(angle) * (height < 0 ? -1 : 1)),
    blur: round(blur),
    color: cssColor(shadow),
    ...(corner && { corner }),
  }
  return { ...node, attrs: { ...node.attrs, shadow: json } }
}

/** Whether the figure's shadow is that of a plain box. */
export const isBoxShadow = (figure: ShapeFigure): boolean => cornerOf(figure) !== undefined

/** How far its corners are round, for a figure that fills its box but for them. */
function cornerOf({ outline, box, fill, line }: ShapeFigure) {
  if (line?.blend || !isOpaque(fill)) return undefined
  const { width, height } = box
  switch (outline.type) {
    case 'rect':
      return { x: 0, y: 0 }
    case 'rect_round': {
      const share = Math.min(50_000, Math.max(0, outline.adjustValues?.adj ?? 16_667)) / 100_000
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
      !recolorings.some(one => one.kind === 'clear')
    )
  }
  if (!('blend' in fill)) return fill.opacity === 1
  const { blend } = fill
  const colors = blend.kind === 'gradient' ? blend.stops : [blend.ink, blend.ground]
  return colors.every(({ opacity }) => opacity === 1)
}
