import { mostPointsOnPage as most } from '../painting/costs.ts'
import type { ByteStream, PictureTools } from './packed-picture.ts'
import { fittingSize, refuseLarger } from './picture-limits.ts'
import { readSmaller } from './read-smaller.ts'

/** A stencil, in which each bit says whether a point is painted. Undefined when it is small. The PDF library calls it. */
export async function unpackLargeStencil(
  image: ByteStream,
  width: number,
  height: number,
  paintsOnes: boolean,
  tools: PictureTools,
): Promise<ImageBitmap | undefined> {
  if (width * height <= most.picture) return undefined
  refuseLarger(width, height, most.rowByRow)
  const size = fittingSize(width, height, most.picture)
  const shares = await readSmaller({ image, width, height, bpc: 1, numComps: 1 }, size, tools)
  const points = new ImageData(size.width, size.height)
  for (let at = 0; at < shares.length; at++) {
    points.data[4 * at + 3] = paintsOnes ? shares[at]! : 255 - shares[at]!
  }
  return createImageBitmap(points)
}
