/**
 * How high the text of a cell is. Borders are drawn whole px wide, mostly wider than in the file, so the rows of a table
 * would be too high altogether. Cells with a single line of text make up for that: once the excess has come to a pixel, their
 * line is a pixel less high.
 */
export class CellLines {
  #excess: number
  #height = 0

  /** `excess` is how many px the table is too high so far, with this cell's own borders. */
  constructor(excess: number) {
    this.#excess = excess
  }

  /** what the cell's text hasn't made up for */
  get excess(): number {
    return this.#excess
  }

  /** px of all text so far */
  get height(): number {
    return this.#height
  }

  /**
   * Adds a paragraph of `count` lines that are `height` px high, with `space` px below them. Gives the px that its lines are
   * to be less high than that.
   */
  addParagraph(height: number, count: number, space: number): number {
    // Lines further down keep their height, to stay beside those of the next cell, which may all be one paragraph.
    const isAlone = this.#height === 0 && count === 1 && space === 0
    const saved = isAlone && this.#excess >= 1 ? 1 : 0
    this.#height += count * height + space
    this.#excess -= saved
    return saved
  }
}
