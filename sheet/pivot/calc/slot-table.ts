import { WholeNumbers } from './whole-numbers.ts'

/** Up to so many possible pairs, each has a place in an array (of 16 MB at most), which is faster than a map. */
const denseLimit = 4_000_000

/** Numbers pairs of places from 0 in the order in which they are first asked for. */
export class SlotTable {
  /** The places of each pair, by its number */
  readonly firsts = new WholeNumbers()
  readonly seconds = new WholeNumbers()
  readonly #width: number
  readonly #dense: Int32Array | null
  readonly #sparse = new Map<number, number>()

  /** The first place of a pair is below the height, the second below the width. */
  constructor(height: number, width: number) {
    this.#width = width
    this.#dense = height * width <= denseLimit ? new Int32Array(height * width) : null
  }

  get size(): number {
    return this.firsts.length
  }

  /** −1 for a pair that has none, as all with a place below 0 */
  find(first: number, second: number): number {
    if (first < 0 || second < 0) return -1
    const key = first * this.#width + second
    return (this.#dense ? this.#dense[key]! : (this.#sparse.get(key) ?? 0)) - 1
  }

  add(first: number, second: number): number {
    const known = this.find(first, second)
    if (known >= 0) return known
    const key = first * this.#width + second
    this.firsts.push(first)
    this.seconds.push(second)
    // 0 stands for none.
    const number = this.firsts.length
    if (this.#dense) this.#dense[key] = number
    else this.#sparse.set(key, number)
    return number - 1
  }
}
