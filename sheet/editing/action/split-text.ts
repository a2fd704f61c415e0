export interface SplitTextOptions {
  readonly delimiters?: readonly string[]
  readonly trimWhitespaces?: boolean
  /** Several delimiters in a row count as one: there is no empty field between them. */
  readonly consecutiveAsOne?: boolean
}

const quoted = /"(?:""|[^"])*"?/y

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
    // A delimiter right after a field ends it. Any other one ends an empty field.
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

  /** A quote that is never closed reaches to the end. */
  #readField(): string {
    const { trimWhitespaces } = this.#options
    const start = this.#at
    if (trimWhitespaces) this.#passText(/\s/)
    quoted.lastIndex = this.#at
    this.#at += quoted.exec(this.#text)?.[0].length ?? 0
    this.#passText(/./s)
    const field = this.#text.slice(start, this.#at)
    return unquote(trimWhitespaces ? field.trim() : field)
  }

  /** Skips such characters up to the next delimiter, which may be a blank, too. */
  #passText(character: RegExp): void {
    while (character.test(this.#text[this.#at] ?? '') && this.#delimiterAt(this.#at) === 0) {
      this.#at += 1
    }
  }
}

/** Two quotes stand for one; what follows the closing quote stays as it is. */
function unquote(field: string): string {
  const [, text, rest = ''] = /^"((?:""|[^"])*)"?(.*)$/s.exec(field) ?? []
  return text === undefined ? field : text.replaceAll('""', '"') + rest
}

export function splitText(text: string, options: SplitTextOptions = {}): string[] {
  const { delimiters = [','], trimWhitespaces = true, consecutiveAsOne = false } = options
  return new FieldReader(text, { delimiters, trimWhitespaces, consecutiveAsOne }).readAll()
}
