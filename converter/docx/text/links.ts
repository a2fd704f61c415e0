import type { MarkJson } from '../../document-json.ts'

const schemes = new Set(['http:', 'https:', 'mailto:', 'tel:', 'ftp:'])

/** Links of the document and the paragraphs that they lead to. */
export class Links {
  readonly #toBookmarks = new Map<string, MarkJson>()
  readonly #targets = new Map<string, string>()
  #count = 0

  /** Undefined for an address that only the author's computer knows, or that could run script. */
  toAddress(address: string): MarkJson | undefined {
    try {
      const url = new URL(address.trim().replace(/^www\./i, 'http://$&'))
      return schemes.has(url.protocol) ? { _: 'link', href: url.href } : undefined
    } catch {
      return undefined
    }
  }

  toBookmark(name: string): MarkJson {
    let mark = this.#toBookmarks.get(name)
    if (!mark) {
      mark = { _: 'link', href: `#${name}` }
      this.#toBookmarks.set(name, mark)
    }
    return mark
  }

  /**
   * The id of a paragraph that holds these bookmarks. It becomes an element's id, so it is never a
   * name from the file: that could be one that the page itself looks for.
   */
  targetFor(bookmarks: readonly string[]): string {
    const id = `target-${++this.#count}`
    for (const name of bookmarks) {
      if (!this.#targets.has(name)) this.#targets.set(name, id)
    }
    return id
  }

  /** Points all links at their targets, which may stand after them. */
  connect(): void {
    for (const [name, mark] of this.#toBookmarks) mark.href = `#${this.#targets.get(name) ?? ''}`
  }
}
