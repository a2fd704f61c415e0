interface Samples {
  readonly numComps: number
  readonly colorSpace?: { readonly name: string } | null
}

/** The data of a picture, with white for the samples that a damaged file lacks: without them it would be left out. */
export function fillUp(
  bytes: Uint8Array,
  length: number,
  { numComps, colorSpace }: Samples,
): Uint8Array {
  if (bytes.length >= length) return bytes
  // Four samples are amounts of ink. Those of a palette number its colours, which may be few.
  const white = numComps < 4 && colorSpace?.name !== 'Indexed' ? 255 : 0
  const filled = new Uint8Array(length).fill(white, bytes.length)
  filled.set(bytes)
  return filled
}
