import { usualPrefixes } from './namespaces.ts'

/** Each element that declares a namespace copies the list. */
const maximalPrefixCount = 1000

/** Stands before the prefix that an attribute declares. The default namespace, `xmlns` alone, has the empty prefix. */
const declaration = 'xmlns:'

/** The tags that one scope remembers. Programs write the same few over and over. */
const mostKnownTags = 2000

/** What a tag opens. */
export interface KnownTag {
  /** its name, as the text has it */
  readonly tag: string
  readonly name: string
  readonly attributes: Readonly<Record<string, string>>
  /** the one that holds inside of the element */
  readonly scope: NameScope
}

/** The prefixes that hold in one part of a file, and the names met there with their usual prefixes. */
export class NameScope {
  readonly #prefixes: ReadonlyMap<string, string>
  readonly #elementNames = new Map<string, string>()
  readonly #attributeNames = new Map<string, string>()
  /** by the text of the whole tag */
  readonly #tags = new Map<string, KnownTag>()

  private constructor(prefixes: ReadonlyMap<string, string>) {
    this.#prefixes = prefixes
  }

  static outermost(): NameScope {
    return new NameScope(new Map())
  }

  /** The scope inside an element with these attributes: itself where they declare no namespace. */
  inside(attributes: Readonly<Record<string, string>>): NameScope {
    let prefixes: Map<string, string> | undefined
    for (const name in attributes) {
      if (!name.startsWith('xmlns')) continue
      const address = attributes[name]!
      prefixes ??= new Map(this.#prefixes)
      prefixes.set(
        name.slice(declaration.length),
        usualPrefixes.get(address) ?? (address && `{${address}}`),
      )
    }
    if (!prefixes) return this
    if (prefixes.size > maximalPrefixCount) throw new Error('The XML text has too many namespaces.')
    return new NameScope(prefixes)
  }

  recall(text: string): KnownTag | undefined {
    return this.#tags.get(text)
  }

  remember(text: string, tag: KnownTag): void {
    if (this.#tags.size >= mostKnownTags) this.#tags.clear()
    this.#tags.set(text, tag)
  }

  elementName(name: string): string {
    let usual = this.#elementNames.get(name)
    if (usual === undefined) {
      usual = this.#withUsualPrefix(name)
      this.#elementNames.set(name, usual)
    }
    return usual
  }

  /** The default namespace doesn't hold for attributes. */
  attributeName(name: string): string {
    let usual = this.#attributeNames.get(name)
    if (usual === undefined) {
      usual = name.includes(':') ? this.#withUsualPrefix(name) : name
      this.#attributeNames.set(name, usual)
    }
    return usual
  }

  /** For a list of prefixes parted by white space. */
  withUsualPrefixes(list: string): string {
    return list.replace(/\S+/g, prefix => this.#usualPrefix(prefix))
  }

  /** A prefix that the file doesn't declare is taken for the usual one. */
  #usualPrefix(prefix: string): string {
    return this.#prefixes.get(prefix) ?? prefix
  }

  #withUsualPrefix(name: string): string {
    const colon = name.indexOf(':')
    const prefix = this.#usualPrefix(name.slice(0, Math.max(colon, 0)))
    const local = name.slice(colon + 1)
    return prefix === '' ? local : `${prefix}:${local}`
  }
}
