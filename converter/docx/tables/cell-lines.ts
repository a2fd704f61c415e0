/**
 * The lines of text in a cell. Those around it are drawn whole px wide, which adds up over the rows of a table: where a
 * single line stands at the top of a cell, it makes up for that.
 */
export class CellLines {
  #excess: number
  #height = 0

  /** `excess` is how many px too low the cell begins, with the line below it. */
  constructor(excess: number) {
    this.#excess = excess
  }

  /** px that are left of it */
  get excess(): number {
    return this.#excess
  }

  /** px of all so far */
  get height(): number {
    return this.#height
  }

  /** px that the next paragraph's lines are lower than the file says; `space` is what it has below them */
  lower(height: number, count: number, space: number): number {
    // Lines further down keep their height, to stay beside those of the next cell, which may all be one paragraph.
    const isAlone = this.#height === 0 && count === 1 && space === 0
    const lower = isAlone && this.#excess >= 1 ? 1 : 0
    this.#height += count * height + space
    this.#excess -= lower
    return lower
  }
}
