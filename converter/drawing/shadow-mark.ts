import type { MarkJson } from '../document-json.ts'
import { round } from '../round.ts'
import { cssColor } from './color/paint-color.ts'
import type { Shadow } from './figure.ts'
import { shadowDistance } from './shadow-distance.ts'

/** The mark for letters that throw this shadow. Its `x` and `y` are px to the right and down. */
export function shadowMark({ deg, distance, blur, ...color }: Shadow): MarkJson {
  const { x, y } = shadowDistance({ deg, distance })
  return {
    _: 'text_shadow',
    value: cssColor(color),
    x: round(x),
    y: round(y),
    blur: round(blur),
  }
}
