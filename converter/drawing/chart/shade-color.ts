import { colorTransforms } from '../color/color-transforms.ts'
import { type PaintColor, parseHex, toHex } from '../color/paint-color.ts'

/** how much black or white is in the darkest or lightest shade */
const strongestChange = 0.7

/** A dark shade for 0, the colour itself for 0.5, and a light one for 1. */
export function shadeColor(color: PaintColor, place: number): PaintColor {
  const distance = 2 * place - 1
  if (!distance) return color
  return changeColor(
    color,
    distance < 0 ? 'shade' : 'tint',
    1 - strongestChange * Math.abs(distance),
  )
}

/** Darkens a colour, or lightens it: `value` is what stays of it. */
export function changeColor(
  { color, opacity }: PaintColor,
  name: 'shade' | 'tint',
  value: number,
): PaintColor {
  const changed = colorTransforms.get(name)!({ rgb: parseHex(color), opacity }, value)
  return { color: toHex(changed.rgb), opacity }
}
