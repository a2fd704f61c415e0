/** Each pixel of the smaller picture is the mean of a square. */
export function shrink(
  pixels: Uint8Array,
  width: number,
  height: number,
  factor: number,
): Uint8Array {
  const columns = Math.ceil(width / factor)
  const shrunk = new Uint8Array(columns * Math.ceil(height / factor) * 4)
  // One row of squares at a time, four channels per column, in 32 bits because the sums soon
  // exceed a byte.
  const sums = new Uint32Array(columns * 4)
  for (let top = 0, to = 0; top < height; top += factor, to += sums.length) {
    const bottom = Math.min(top + factor, height)
    sums.fill(0)
    for (let y = top, from = top * width * 4; y < bottom; y++) {
      for (let x = 0; x < width; x++) {
        const column = Math.floor(x / factor) * 4
        for (let channel = 0; channel < 4; channel++) sums[column + channel]! += pixels[from++]!
      }
    }
    for (let at = 0; at < sums.length; at++) {
      // Squares at the right and bottom edges may be cut off, so each sum is divided by the pixels
      // it really has: with width 5 and factor 2, the third column is 1 across.
      const across = Math.min(factor, width - (at >> 2) * factor)
      shrunk[to + at] = sums[at]! / (across * (bottom - top))
    }
  }
  return shrunk
}
