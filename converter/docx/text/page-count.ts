/** By how much the text that a page is thought to hold may exceed its height. */
const tolerance = 1.3

/** px that a row of a table needs at least */
const leastRow = 14

/**
 * Counts the pages before the place that is read. Office programs note where pages ended when they drew them;
 * without such notes only the breaks that authors made are known, and those of a text that runs over aren't.
 */
export class PageCount {
  readonly #pageHeight: number
  #index = 0
  /** Nothing has been written on the page so far. */
  #isFresh = true
  #filled = 0
  /** px that the tables on the page need at least */
  #tables = 0
  #hasNotes = false
  #hasRunOver = false

  /** `pageHeight` is the room for text, in px. */
  constructor(pageHeight: number) {
    this.#pageHeight = pageHeight
  }

  /** undefined where it can't be known */
  get index(): number | undefined {
    return this.#hasRunOver && !this.#hasNotes ? undefined : this.#index
  }

  /** px of the page that the text has filled, roughly; infinite below a table, whose height nobody knows */
  get filled(): number {
    return this.#tables > 0 ? Number.POSITIVE_INFINITY : this.#filled
  }

  /** A text or a drawing stands on the page. */
  write(): void {
    this.#isFresh = false
  }

  addText(height: number): void {
    this.#filled += height
    this.#checkRoom()
  }

  addTable(rows: number): void {
    this.#isFresh = false
    this.#tables += rows * leastRow
    this.#checkRoom()
  }

  /** A break that was drawn last time follows each one that was asked for: they count once. */
  breakPage(): void {
    this.#filled = 0
    this.#tables = 0
    if (this.#isFresh) return
    this.#index++
    this.#isFresh = true
  }

  noteBreak(): void {
    this.#hasNotes = true
    this.breakPage()
  }

  #checkRoom(): void {
    if (this.#filled + this.#tables > this.#pageHeight * tolerance) this.#hasRunOver = true
  }
}
