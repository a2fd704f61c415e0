export type CellSide = 'top' | 'left' | 'bottom' | 'right'

/** Room between the sides of a cell and its text, in 1/20 pt. */
export type Padding = Readonly<Partial<Record<CellSide, number>>>

/** Each padding has two words, in any order: how much it is, and in which unit. */
export class PaddingWords {
  readonly #sides: ReadonlyMap<string, CellSide>
  /** by the letter that the word has for the side, as are the units */
  readonly #widths = new Map<string, number>()
  readonly #units = new Map<string, number>()

  /** `sides` tells what the letters stand for. */
  constructor(sides: ReadonlyMap<string, CellSide>) {
    this.#sides = sides
  }

  add(isUnit: boolean, letter: string, value: number): void {
    const values = isUnit ? this.#units : this.#widths
    values.set(letter, value)
  }

  /** A width of 0 counts only with a unit, and none counts with a unit of 0. */
  get padding(): Padding {
    const padding: Partial<Record<CellSide, number>> = {}
    for (const [letter, width] of this.#widths) {
      const unit = this.#units.get(letter)
      if (unit !== 0 && (width > 0 || unit)) padding[this.#sides.get(letter)!] = width
    }
    return padding
  }
}
