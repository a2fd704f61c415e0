import { parseUrl } from '#common/markup/parse-url.ts'
import type { MarkJson } from '../../document-json.ts'
import { linkAddress } from '../../link-address.ts'

/** Where a link leads: to an address, or to a bookmark of the document. */
export interface LinkTarget {
  readonly address?: string
  readonly bookmark?: string
}

/** Links of the document and the paragraphs that they lead to. */
export class Links {
  readonly #toBookmarks = new Map<string, MarkJson>()
  readonly #toPages = new Map<string, MarkJson>()
  /** Every run of a link names its address, and reading one takes long. */
  readonly #toAddresses = new Map<string, MarkJson | undefined>()
  /** by bookmark, the id of the paragraph that holds it, as far as that was read */
  readonly #targets = new Map<string, string>()
  /** by bookmark, the id that it got when a link or a paragraph first named it */
  readonly #ids = new Map<string, string>()
  #count = 0

  to(link: LinkTarget | undefined): MarkJson | undefined {
    if (!link) return undefined
    const { address, bookmark } = link
    if (address) return this.#toAddress(bookmark ? `${address}#${bookmark}` : address)
    return bookmark ? this.#toBookmark(bookmark) : undefined
  }

  /** Undefined for an address that only the author's computer knows, or that could run script. */
  #toAddress(address: string): MarkJson | undefined {
    if (!this.#toAddresses.has(address)) this.#toAddresses.set(address, readAddress(address))
    return this.#toAddresses.get(address)
  }

  #toBookmark(name: string): MarkJson {
    let mark = this.#toBookmarks.get(name)
    if (!mark) {
      mark = { _: 'link', href: `#${this.#idOf(name)}` }
      this.#toBookmarks.set(name, mark)
    }
    return mark
  }

  /** For a text that says on which page a bookmark is. */
  toPageOf(name: string): MarkJson {
    let mark = this.#toPages.get(name)
    if (!mark) {
      mark = { _: 'page_field', value: 'page', target: this.#idOf(name) }
      this.#toPages.set(name, mark)
    }
    return mark
  }

  /**
   * The id of a paragraph that holds these bookmarks. From now on, they lead there, but for those that an earlier paragraph
   * holds, too. The id becomes an element's id, so it is never a name from the file: that could be one that the page itself
   * looks for.
   */
  targetFor(bookmarks: readonly string[]): string {
    const free = bookmarks.filter(name => !this.#targets.has(name))
    // A bookmark that a link has named already has the id to which that leads.
    const id = this.#idOf(
      free.find(name => this.#toBookmarks.has(name) || this.#toPages.has(name)) ?? free[0],
    )
    for (const name of free) this.#targets.set(name, id)
    return id
  }

  /**
   * Points all links at their targets, which may stand after them. Where `isWhole` is false, only the start of the text was
   * read: links whose target may still come keep their id.
   */
  connect(isWhole: boolean): void {
    for (const [name, mark] of this.#toBookmarks) {
      const target = this.#targets.get(name)
      if (target !== undefined || isWhole) mark.href = `#${target ?? ''}`
    }
    for (const [name, mark] of this.#toPages) mark.target = this.#targets.get(name) ?? mark.target
  }

  /**
   * Ids are numbered in the order in which bookmarks come up. So the start of a text, which is shown first, has the same ids
   * as later in the whole.
   */
  #idOf(name: string | undefined): string {
    const id = (name !== undefined && this.#ids.get(name)) || `target-${++this.#count}`
    if (name !== undefined) this.#ids.set(name, id)
    return id
  }
}

function readAddress(text: string): MarkJson | undefined {
  const address = linkAddress(text)
  const url = address === undefined ? null : parseUrl(address)
  return url ? { _: 'link', href: url.href } : undefined
}
