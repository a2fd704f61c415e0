/** Words in quotes, signs that a backslash makes plain, and what stands in brackets */
const fixedPart = /("[^"]*"?|\\.|\[[^\]]*\])/su

/** A number format in pieces: what has a meaning in its author's language, and between that what is the same in all. */
export class FormatPieces {
  /** Every second one, from the second on, is fixed. */
  readonly #pieces: readonly string[]

  constructor(format: string) {
    this.#pieces = format.split(fixedPart)
  }

  /** The format with a quotation mark for each fixed piece, so that what stands before and behind it stays apart */
  get open(): string {
    return this.#pieces.filter((_, at) => at % 2 === 0).join('"')
  }

  /** The whole format, translated */
  translate(change: (open: string) => string): string {
    return this.#pieces.map((piece, at) => (at % 2 === 0 ? change(piece) : piece)).join('')
  }
}
