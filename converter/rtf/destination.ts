/** Takes the content of a group. */
export interface Destination {
  text(text: string): void
  control(word: string, value: number | undefined): void
  /** the character set of its text, where that isn't the one of the document */
  readonly charset?: string | undefined
  /** Takes bytes as they are, in place of `text`. */
  bytes?(bytes: Uint8Array): void
  /** A group inside this one began or ended. */
  openGroup?(): void
  closeGroup?(): void
}

/** For groups of which nothing is shown. */
export const nowhere: Destination = { text() {}, control() {} }
