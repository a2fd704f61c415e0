const clearCode = 256
const endCode = 257
const firstFreeCode = 258
const mostCodes = 4096
const [leastBits, mostBits] = [9, 12]

/**
 * Unpacks the LZW of TIFF files into `target` from `to` on, as far as there is room and nothing is damaged. A code beyond
 * the first 258 stands for a text that was written before: an earlier one and the byte behind it.
 */
export function unpackLzw(
  data: Uint8Array,
  from: number,
  length: number,
  target: Uint8Array,
  to: number,
): void {
  const starts = new Uint32Array(mostCodes)
  const sizes = new Uint32Array(mostCodes)
  const end = 8 * Math.min(from + length, data.length)
  let free = firstFreeCode
  let bits = leastBits
  /** bytes of the last text, which ends at `place`; 0 behind a code that clears the table */
  let last = 0
  let place = to
  for (let at = 8 * from; at + bits <= end && place < target.length; ) {
    const byte = at >>> 3
    const three = (data[byte]! << 16) | ((data[byte + 1] ?? 0) << 8) | (data[byte + 2] ?? 0)
    const code = (three >>> (24 - (at & 7) - bits)) & ((1 << bits) - 1)
    at += bits
    if (code === endCode) return
    if (code === clearCode) {
      free = firstFreeCode
      bits = leastBits
      last = 0
      continue
    }
    if (last && free < mostCodes) {
      starts[free] = place - last
      sizes[free] = last + 1
      free += 1
      if (free + 1 === 1 << bits && bits < mostBits) bits += 1
    }
    if (code >= free) return
    if (code < clearCode) {
      target[place] = code
      last = 1
    } else {
      const start = starts[code]!
      last = Math.min(sizes[code]!, target.length - place)
      // One by one: a text may begin in the one before it, and end in itself.
      for (let index = 0; index < last; index++) target[place + index] = target[start + index]!
    }
    place += last
  }
}
