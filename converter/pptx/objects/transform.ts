import type { TransformJson } from '../../document-json.ts'
import type { Box } from '../../drawing/figure.ts'
import { round } from '../../round.ts'

/**
 * The engine turns and mirrors an object about its own first corner, office programs about its centre:
 * `left` and `top` say where that corner comes to lie. A mirrored side is negative.
 */
export function transformOfBox({
  left,
  top,
  width,
  height,
  deg,
  flipH,
  flipV,
}: Box): TransformJson {
  const across = flipH ? -width : width
  const down = flipV ? -height : height
  const angle = (deg * Math.PI) / 180
  const [sin, cos] = [Math.sin(angle), Math.cos(angle)]
  const transform: TransformJson = {
    left: round(left + width / 2 - (across * cos - down * sin) / 2),
    top: round(top + height / 2 - (across * sin + down * cos) / 2),
    width: round(across),
    height: round(down),
  }
  if (deg) transform.deg = round(deg)
  return transform
}
