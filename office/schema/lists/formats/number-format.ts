/** One way of writing the numbers of a list, and of reading them back. */
export abstract class NumberFormat {
  /** `n` is a whole number, 0 or more. */
  abstract write(n: number): string

  /** Not-a-number for a text that the format can't read. For editors; nothing here calls it. */
  read(_text: string): number {
    return Number.NaN
  }
}
