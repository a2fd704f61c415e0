import { attempt } from '../attempt.ts'
import { parseXml } from '../xml/parse-xml.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { OfficePackage, Relationship } from './office-package.ts'
import { partKey } from './part-name.ts'
import type { ReadingBudget } from './reading-budget.ts'

/**
 * The parts of a modern office file, made in memory of a file in another format. So one reader decides how files of
 * both formats look.
 */
export class BuiltPackage implements OfficePackage {
  /** by part key */
  readonly #parts = new Map<string, XmlElement | Uint8Array>()
  readonly #relationships = new Map<string, Map<string, Relationship>>()
  /** writes parts that nobody has asked for yet */
  readonly #writers = new Map<string, () => XmlElement | Uint8Array>()

  constructor(
    readonly mainPart: string,
    readonly budget: ReadingBudget,
  ) {}

  /** Takes XML as a tree, or as UTF-8 where the reader wants to scan it itself, and any other bytes. */
  add(part: string, content: XmlElement | Uint8Array): void {
    this.#parts.set(partKey(part), content)
  }

  /** Has the part written when somebody reads it: what a reader shows first needn't wait for all others. */
  addLater(part: string, write: () => XmlElement | Uint8Array): void {
    this.#writers.set(partKey(part), write)
  }

  /** Gives the id by which the part refers to the target. */
  relate(part: string, relationship: Relationship): string {
    const known = this.#openRelationships(part)
    const id = `rId${known.size + 1}`
    known.set(id, relationship)
    return id
  }

  /** From now on both parts refer to targets by the same ids. */
  shareRelationships(part: string, other: string): void {
    this.#relationships.set(partKey(other), this.#openRelationships(part))
  }

  #openRelationships(part: string): Map<string, Relationship> {
    const key = partKey(part)
    const known = this.#relationships.get(key) ?? new Map<string, Relationship>()
    this.#relationships.set(key, known)
    return known
  }

  has(part: string): boolean {
    const key = partKey(part)
    return this.#parts.has(key) || this.#writers.has(key)
  }

  /** Nothing is packed here. */
  async unpackAhead(): Promise<void> {}

  /** 0 for a part that is kept as a tree, which has no bytes. One that `addLater` has put off is written now. */
  sizeOf(part: string): number {
    return this.readBytes(part)?.length ?? 0
  }

  packedSizeOf(part: string): number {
    return this.sizeOf(part)
  }

  readXml(part: string): XmlElement | undefined {
    const content = this.#contentOf(part)
    if (!(content instanceof Uint8Array)) return content
    return attempt(`"${part}"`, () => {
      this.budget.readText(content.length)
      return parseXml(content, this.budget)
    })
  }

  readBytes(part: string): Uint8Array | undefined {
    const content = this.#contentOf(part)
    return content instanceof Uint8Array ? content : undefined
  }

  /** Relationships of a part that is written later are known once it is read. */
  relationshipsOf(part: string): ReadonlyMap<string, Relationship> {
    return this.#relationships.get(partKey(part)) ?? new Map()
  }

  #contentOf(part: string): XmlElement | Uint8Array | undefined {
    const key = partKey(part)
    const write = this.#writers.get(key)
    if (write) {
      this.#writers.delete(key)
      const content = attempt(`"${part}"`, write)
      if (content) this.#parts.set(key, content)
    }
    return this.#parts.get(key)
  }
}
