/** px that a page's lines may be too high or too low, all together */
const mostExcess = 4
const mostLack = 6

/**
 * The engine gives lines whole pixels. Over a page the differences add up to more than a line, and a
 * letter that its author fitted on one page would need two. So now and then the other whole number
 * makes up for them; not at each paragraph, or the text would look uneven.
 */
export class WholeLines {
  #excess = 0
  #roundsUp: boolean | undefined

  /** The px to give each of the next `count` lines, which are `height` px high in the file. */
  take(height: number, count: number): number {
    const part = height - Math.floor(height)
    this.#roundsUp ??= part >= 0.5
    if (this.#excess > mostExcess) this.#roundsUp = false
    else if (this.#excess < -mostLack) this.#roundsUp = true
    const isNearlyWhole = part < 0.15 || part > 0.85
    const isUp = isNearlyWhole ? part > 0.5 : this.#roundsUp
    const whole = Math.max(1, isUp ? Math.ceil(height) : Math.floor(height))
    this.#excess += count * (whole - height)
    return whole
  }

  beginPage(): void {
    this.#excess = 0
  }
}
