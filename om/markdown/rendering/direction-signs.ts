/** The invisible characters that set the direction of the text behind them. */
const directionSign = /[\u202a-\u202e\u2066-\u2069]/g

/**
 * Direction signs that a piece of a text may have. Browsers lay out and paint the text between any two of them by itself,
 * which takes long with more. An exported chat of 4000 lines has two in each.
 */
const mostSigns = 8000

/** Counts the direction signs in a piece of a text. */
export class DirectionSigns {
  #count = 0

  /** Removes the signs beyond the bound: there the letters alone decide on the direction. */
  bound(text: Text): void {
    this.#count += text.data.match(directionSign)?.length ?? 0
    if (this.#count > mostSigns) text.data = text.data.replace(directionSign, '')
  }
}
