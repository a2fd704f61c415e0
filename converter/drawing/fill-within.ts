import { fullTurn } from './box.ts'
import { type Box, type Fill, isPicture } from './figure.ts'

/**
 * The fill for a shape's own box. That is turned and mirrored with all that is in it, so what stays upright has to
 * run the other way there.
 */
export function fillWithin(fill: Fill, { deg, flipH, flipV }: Box): Fill {
  if (isPicture(fill)) {
    const { isUpright, ...picture } = fill
    return isUpright && (deg || flipH || flipV)
      ? { ...picture, turnedBack: { deg, flipH, flipV } }
      : picture
  }
  if (!fill || !('blend' in fill)) return fill
  const { blend } = fill
  if (blend.kind !== 'gradient' || !blend.isUpright) return fill
  const turned = blend.deg - deg
  const mirrored = flipH ? 180 - turned : turned
  const own = { ...blend, deg: fullTurn(flipV ? -mirrored : mirrored), isUpright: false }
  return { ...fill, blend: own }
}
