/** Counts how often lines are covered by intervals that come and go. */
export class SegmentTree {
  readonly #values: readonly number[]
  /** Node k covers a part of the values, 2k + 1 and 2k + 2 its halves. */
  readonly #counts: Int32Array
  /** How many intervals reach into each node's part: those without any needn't be looked through. */
  readonly #reaching: Int32Array

  /** The places where intervals may begin and end, ascending. */
  constructor(values: readonly number[]) {
    this.#values = values
    // With halves of unequal size the tree is at most one level deeper: four nodes a value are always enough.
    this.#counts = new Int32Array(4 * Math.max(values.length, 1))
    this.#reaching = new Int32Array(this.#counts.length)
  }

  /** Adds the interval (+1) or takes it away again (-1). Its end is outside. */
  update([start, end]: readonly [number, number], delta: number): void {
    this.#add(0, 0, this.#values.length - 1, start, end, delta)
  }

  /** The covered intervals, as long as can be and ascending. */
  query(): [number, number][] {
    const covered: [number, number][] = []
    if (this.#values.length > 1) this.#collect(0, 0, this.#values.length - 1, covered)
    return covered
  }

  // An interval is counted at the fewest nodes that make it up, and taken away from the same ones.
  #add(node: number, low: number, high: number, start: number, end: number, delta: number): void {
    const values = this.#values
    if (end <= values[low]! || values[high]! <= start) return
    this.#reaching[node]! += delta
    if (start <= values[low]! && values[high]! <= end) {
      this.#counts[node]! += delta
      return
    }
    const middle = (low + high) >> 1
    this.#add(2 * node + 1, low, middle, start, end, delta)
    this.#add(2 * node + 2, middle, high, start, end, delta)
  }

  #collect(node: number, low: number, high: number, covered: [number, number][]): void {
    if (this.#counts[node]! > 0) {
      const last = covered.at(-1)
      if (last && last[1] === this.#values[low]) last[1] = this.#values[high]!
      else covered.push([this.#values[low]!, this.#values[high]!])
      return
    }
    if (high - low < 2 || this.#reaching[node] === 0) return
    const middle = (low + high) >> 1
    this.#collect(2 * node + 1, low, middle, covered)
    this.#collect(2 * node + 2, middle, high, covered)
  }
}
