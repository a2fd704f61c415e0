/** Something that can be spent once, such as time. A part spends what the whole has, too, so neither ever exceeds it. */
export class Allowance {
  readonly #most: number
  readonly #whole: Allowance | undefined
  #spent = 0

  constructor(most: number, whole?: Allowance) {
    this.#most = most
    this.#whole = whole
  }

  /** Never more than `most` of what is left here. */
  part(most: number): Allowance {
    return new Allowance(most, this)
  }

  get spent(): number {
    return this.#spent
  }

  get left(): number {
    return Math.min(this.#most - this.#spent, this.#whole?.left ?? Number.POSITIVE_INFINITY)
  }

  /** 0 when nothing was spent yet, 1 when nothing is left */
  get spentShare(): number {
    return this.#spent / this.#most
  }

  /** False for what is too much, or no number: then nothing is spent. */
  spend(cost: number): boolean {
    if (!(cost <= this.left)) return false
    this.#spent += cost
    this.#whole?.spend(cost)
    return true
  }
}
