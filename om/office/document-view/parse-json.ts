/** A shorter text is parsed at once. In characters. */
const stepLength = 50_000

const QUOTE = 0x22
const COMMA = 0x2c
const BACKSLASH = 0x5c
const OPENING_BRACKET = 0x5b
const CLOSING_BRACKET = 0x5d
const OPENING_BRACE = 0x7b
const CLOSING_BRACE = 0x7d

/** `JSON.parse` in steps, for text as `JSON.stringify` writes it: a long document would block the page for too long. */
export function* parseJson(text: string, length = stepLength): Generator<void, unknown> {
  const parser = new JsonParser(text, length)
  const value = yield* parser.readValue()
  parser.expectEnd()
  return value
}

/** Short values go to `JSON.parse`, long lists and records are read member by member. */
class JsonParser {
  readonly #text: string
  readonly #stepLength: number
  #at = 0

  constructor(text: string, length: number) {
    this.#text = text
    this.#stepLength = length
  }

  *readValue(): Generator<void, unknown> {
    const start = this.#skipSpace()
    const first = this.#text.charCodeAt(start)
    const isContainer = first === OPENING_BRACE || first === OPENING_BRACKET
    const end = this.#findEnd(start, isContainer ? start + this.#stepLength : this.#text.length)
    if (end === undefined) {
      this.#at = start + 1
      return yield* first === OPENING_BRACE ? this.#readRecord() : this.#readList()
    }
    this.#at = end
    yield
    return JSON.parse(this.#text.slice(start, end))
  }

  expectEnd(): void {
    if (this.#skipSpace() < this.#text.length) this.#fail()
  }

  *#readList(): Generator<void, unknown[]> {
    const list: unknown[] = []
    do list.push(yield* this.readValue())
    while (this.#hasNext(CLOSING_BRACKET))
    return list
  }

  *#readRecord(): Generator<void, object> {
    const members: [key: string, value: unknown][] = []
    do {
      const start = this.#skipSpace()
      const end = this.#endOfText(start)
      const key = JSON.parse(this.#text.slice(start, end)) as string
      this.#at = end
      if (this.#text[this.#skipSpace()] !== ':') this.#fail()
      this.#at += 1
      members.push([key, yield* this.readValue()])
    } while (this.#hasNext(CLOSING_BRACE))
    return Object.fromEntries(members)
  }

  /** Goes over the comma or the closing bracket after a member. */
  #hasNext(closing: number): boolean {
    const code = this.#text.charCodeAt(this.#skipSpace())
    if (code !== COMMA && code !== closing) this.#fail()
    this.#at += 1
    return code === COMMA
  }

  #skipSpace(): number {
    while (this.#text.charCodeAt(this.#at) <= 0x20) this.#at += 1
    return this.#at
  }

  /** Where the value ends that starts there. Undefined when that is beyond the limit. */
  #findEnd(start: number, limit: number): number | undefined {
    const text = this.#text
    let depth = 0
    for (let at = start; at < limit; at++) {
      const code = text.charCodeAt(at)
      if (code === QUOTE) {
        at = this.#endOfText(at) - 1
      } else if (code === OPENING_BRACE || code === OPENING_BRACKET) {
        depth += 1
        continue
      } else if (code === CLOSING_BRACE || code === CLOSING_BRACKET) {
        // After a bare number, the bracket is that of the list around it.
        if (depth === 0) return at
        depth -= 1
      } else if (code === COMMA) {
        if (depth === 0) return at
        continue
      } else {
        continue
      }
      if (depth === 0) return at + 1
    }
    return limit === text.length ? limit : undefined
  }

  /** After the closing quote. */
  #endOfText(start: number): number {
    const text = this.#text
    for (
      let quote = text.indexOf('"', start + 1);
      quote !== -1;
      quote = text.indexOf('"', quote + 1)
    ) {
      let slash = quote - 1
      while (text.charCodeAt(slash) === BACKSLASH) slash -= 1
      if ((quote - slash) % 2 === 1) return quote + 1
    }
    return this.#fail()
  }

  #fail(): never {
    throw new SyntaxError(`Unexpected JSON at position ${this.#at}`)
  }
}
