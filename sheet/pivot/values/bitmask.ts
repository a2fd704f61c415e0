/** A set of places, one bit each. As a column may have a million values, no number holds them all. */
export class Bitmask {
  readonly #words: Uint32Array

  constructor(words: Uint32Array) {
    this.#words = words
  }

  has(index: number): boolean {
    // Shifts count modulo 32: the bit is the one in its word.
    return ((this.#words[index >>> 5] ?? 0) & (1 << index)) !== 0
  }

  /** What both have */
  and(other: Bitmask): Bitmask {
    return new Bitmask(this.#words.map((word, at) => word & (other.#words[at] ?? 0)))
  }
}

export function indicesToBitmask(indices: readonly number[]): Bitmask {
  const highest = indices.reduce((most, index) => Math.max(most, index), -1)
  // 32 places a word, rounded up
  const words = new Uint32Array((highest + 32) >>> 5)
  for (const index of indices) words[index >>> 5]! |= 1 << index
  return new Bitmask(words)
}
