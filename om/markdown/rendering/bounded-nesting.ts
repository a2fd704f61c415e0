import type { Tokens } from 'marked'
import { BoundedTables } from './bounded-tables.ts'

/** No text that is meant to be read goes deeper, and the parser follows each level by recursion. */
const deepestLevel = 50

/** Quotes, lists and emphasis beyond the bound stay what they are in the text. */
export class BoundedNesting extends BoundedTables {
  #level = 0

  override blockquote(source: string): Tokens.Blockquote | undefined {
    return this.#deeper(() => super.blockquote(source))
  }

  override list(source: string): Tokens.List | undefined {
    return this.#deeper(() => super.list(source))
  }

  override emStrong(source: string, masked: string, previous?: string) {
    return this.#deeper(() => super.emStrong(source, masked, previous))
  }

  override link(source: string) {
    return this.#deeper(() => super.link(source))
  }

  #deeper<T>(read: () => T | undefined): T | undefined {
    if (this.#level >= deepestLevel) return undefined
    this.#level += 1
    try {
      return read()
    } finally {
      this.#level -= 1
    }
  }
}
