import type { MarkJson } from '../document-json.ts'
import { round } from '../round.ts'
import { cssColor } from './color/paint-color.ts'
import type { Shadow } from './figure.ts'

/** The mark for letters that throw this shadow. Its `x` and `y` are px to the right and down. */
export function shadowMark({ deg, distance, blur, ...color }: Shadow): MarkJson {
  const angle = (deg * Math.PI) / 180
  return {
    _: 'text_shadow',
    value: cssColor(color),
    x: round(distance * Math.cos(angle)),
    y: round(distance * Math.sin(angle)),
    blur: round(blur),
  }
}
