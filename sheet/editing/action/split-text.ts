export interface SplitTextOptions {
  readonly delimiters?: readonly string[]
  readonly trimWhitespaces?: boolean
  /** Several delimiters in a row part two fields, not more. */
  readonly consecutiveAsOne?: boolean
}

const quote = '"'

/** Reads one text field by field. What stands between quotes keeps its delimiters. */
class FieldReader {
  #at = 0
  readonly #text: string
  readonly #options: Required<SplitTextOptions>

  constructor(text: string, options: Required<SplitTextOptions>) {
    this.#text = text
    this.#options = options
  }

  readAll(): string[] {
    const fields: string[] = []
    let isAfterField = false
    while (this.#at < this.#text.length) {
      if (this.#skipDelimiters()) {
        if (!isAfterField) fields.push('')
        isAfterField = false
      } else {
        fields.push(this.#readField())
        isAfterField = true
      }
    }
    return isAfterField ? fields : [...fields, '']
  }

  #skipDelimiters(): boolean {
    const start = this.#at
    do {
      this.#at += this.#delimiterAt(this.#at)
    } while (this.#options.consecutiveAsOne && this.#delimiterAt(this.#at) > 0)
    return this.#at > start
  }

  /** Length of the delimiter that begins there; 0 for none */
  #delimiterAt(at: number): number {
    const found = this.#options.delimiters.find(one => one && this.#text.startsWith(one, at))
    return found?.length ?? 0
  }

  #readField(): string {
    const { trimWhitespaces } = this.#options
    const start = this.#at
    const lead = trimWhitespaces ? (/^\s*/.exec(this.#text.slice(start))?.[0].length ?? 0) : 0
    let quoted = ''
    if (this.#text[start + lead] === quote) {
      this.#at = start + lead + 1
      quoted = this.#readQuoted()
    }
    const rest = this.#at
    while (this.#at < this.#text.length && this.#delimiterAt(this.#at) === 0) this.#at += 1
    const field = quoted + this.#text.slice(rest, this.#at)
    return trimWhitespaces ? field.trim() : field
  }

  /** Up to the closing quote; two of them stand for one. */
  #readQuoted(): string {
    let text = ''
    while (this.#at < this.#text.length) {
      const isQuote = this.#text[this.#at] === quote
      if (isQuote && this.#text[this.#at + 1] !== quote) {
        this.#at += 1
        break
      }
      text += this.#text[this.#at]
      this.#at += isQuote ? 2 : 1
    }
    return text
  }
}

export function splitText(text: string, options: SplitTextOptions = {}): string[] {
  const { delimiters = [','], trimWhitespaces = true, consecutiveAsOne = false } = options
  return new FieldReader(text, { delimiters, trimWhitespaces, consecutiveAsOne }).readAll()
}
