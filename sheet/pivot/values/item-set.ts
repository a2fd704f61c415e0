/** Places of items, however many. */
export class ItemSet {
  /**
   * Grows in `add`; a place beyond its end reads as absent.
   */
  #bits: Uint32Array

  constructor(size = 0) {
    this.#bits = new Uint32Array(Math.ceil(size / 32))
  }

  add(index: number): void {
    const word = index >>> 5
    if (word >= this.#bits.length) {
      // Doubling keeps repeated adds cheap, and `word + 1` covers a jump: from one word, index 100
      // lies in word 3 and needs four.
      const bits = new Uint32Array(Math.max(word + 1, this.#bits.length * 2))
      bits.set(this.#bits)
      this.#bits = bits
    }
    this.#bits[word]! |= 1 << (index & 31)
  }

  has(index: number): boolean {
    return ((this.#bits[index >>> 5] ?? 0) & (1 << (index & 31))) !== 0
  }

  /** What both sets have. */
  intersect(other: ItemSet): ItemSet {
    // `map` makes a new array, so neither operand changes.
    const both = new ItemSet()
    both.#bits = this.#bits.map((bits, word) => bits & (other.#bits[word] ?? 0))
    return both
  }
}

export function indicesToBitmask(indexes: Iterable<number>): ItemSet {
  const set = new ItemSet()
  for (const index of indexes) set.add(index)
  return set
}
