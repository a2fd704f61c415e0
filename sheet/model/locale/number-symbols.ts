import { escapeRegExp } from 'es-toolkit'

/** The symbols that numbers are written with, and the forms that follow from them. */
export class NumberSymbols {
  readonly decimal: string
  readonly group: string
  /** digits, perhaps with a fraction and an exponent */
  readonly plainNumber: RegExp
  /** digits in groups of three */
  readonly groupedNumber: RegExp
  /** As `plainNumber` without a sign, at `lastIndex`: finds a number in a longer text. */
  readonly unsignedNumber: RegExp
  readonly #groupPattern: RegExp

  constructor(decimal: string, group: string) {
    this.decimal = decimal
    this.group = group
    const point = escapeRegExp(decimal)
    // Some locales group digits with a special space, such as a narrow one. People type a usual one.
    const separator = /^\s$/.test(group) ? '\\s' : escapeRegExp(group)
    const unsigned = `(?:\\d+(?:${point}\\d+)?|${point}\\d+)(?:[eE][+-]?\\d+)?`
    this.plainNumber = new RegExp(`^[+-]?${unsigned}$`)
    this.groupedNumber = new RegExp(`^[+-]?\\d{1,3}(?:${separator}\\d{3})*(?:${point}\\d+)?$`)
    this.unsignedNumber = new RegExp(unsigned, 'y')
    this.#groupPattern = new RegExp(separator, 'g')
  }

  isNumber(text: string): boolean {
    return this.plainNumber.test(text) || this.groupedNumber.test(text)
  }

  /** The text of a number with the symbols of another notation. */
  translate(text: string, target: { readonly decimal: string; readonly group: string }): string {
    return text
      .split(this.decimal)
      .map(part => (this.group ? part.replace(this.#groupPattern, () => target.group) : part))
      .join(target.decimal)
  }
}

/** What formulas and numbers are stored with. */
export const normalSymbols = new NumberSymbols('.', ',')
