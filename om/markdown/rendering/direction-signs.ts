/** Of a piece: a chat of 4000 lines has two in each. Browsers lay out, paint and look for the pointer between any two by itself. */
const mostSigns = 8000
const directionSign = /[\u202a-\u202e\u2066-\u2069]/g

/** The signs by which a piece of a text says in which direction it runs. */
export class DirectionSigns {
  #count = 0

  /** Leaves that to the letters alone in a piece that turns more often than anybody could follow. */
  bound(text: Text): void {
    this.#count += text.data.match(directionSign)?.length ?? 0
    if (this.#count > mostSigns) text.data = text.data.replace(directionSign, '')
  }
}
