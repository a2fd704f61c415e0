/** What surrounds a part of an equation decides how large it is. */
export interface PartSize {
  /** the share of the text's size at which the part is drawn */
  readonly scale: number
  /**
   * whether fractions are as high as in an equation with a line to itself: above and below the stroke, text keeps its size
   */
  readonly isDisplay: boolean
  /** whether sums and integrals are as large as in such an equation, with limits above and below them; also in matrices */
  readonly hasLargeSigns: boolean
  /** Indices have no room around their signs. */
  readonly isIndex: boolean
  /** how many parts it lies in */
  readonly depth: number
}

/** of the text's size */
const indexScale = 0.7
const smallestScale = 0.5

/** Of an index, or of what stands above or below something. */
export function smaller(size: PartSize): PartSize {
  const scale = Math.max(smallestScale, size.scale * indexScale)
  return { ...size, scale, isDisplay: false, hasLargeSigns: false, isIndex: true }
}
