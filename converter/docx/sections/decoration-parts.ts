import type { OfficePackage, Relationship } from '../../container/office-package.ts'
import type { XmlElement } from '../../xml/xml-element.ts'

/** Bytes of all headers and footers together, five times what any real file has. */
const mostText = 2_000_000

/** What tells the copies of one part from each other */
const copyMarks = /^(?:w14:(?:para|text)Id|w:rsid\w*)$/

interface DecorationPart {
  readonly part: string
  readonly xml: XmlElement
}

/** The parts of a file that hold its headers and footers, by the ids that lead to them from the text. */
export class DecorationParts {
  readonly #package: OfficePackage
  readonly #relationships: ReadonlyMap<string, Relationship>
  /** those that were opened, whose text counts once */
  readonly #opened = new Set<string>()
  /** bytes of the parts that were opened, and of those that were read once more */
  #text = 0
  #repeatedText = 0
  /** by part, the first id that led to the same content */
  readonly #firstIds = new Map<string, string>()
  /** by content, the first id that led to it */
  readonly #idsOfContents = new Map<string, string>()
  /** by relationships, and by what they say */
  readonly #linkNumbers = new Map<ReadonlyMap<string, Relationship> | string, number>()
  /** Found last. Who has asked whether a part is there reads the same one next, so it isn't parsed twice. */
  #latest: DecorationPart | undefined

  constructor(file: OfficePackage, documentPart: string) {
    this.#package = file
    this.#relationships = file.relationshipsOf(documentPart)
  }

  /** Undefined also for one that there is no room for any more. */
  find(id: string | undefined): DecorationPart | undefined {
    const part = this.#partOf(id)
    if (part === undefined) return undefined
    if (part === this.#latest?.part) return this.#latest
    if (!this.#takeRoomFor(part)) return undefined
    const xml = this.#package.readXml(part)
    this.#latest = xml && { part, xml }
    return this.#latest
  }

  /** The first id that led to the same content: some programs write a copy of it for each section. */
  firstLike(id: string | undefined): string | undefined {
    const part = this.#partOf(id)
    if (id === undefined || part === undefined) return id
    const known = this.#firstIds.get(part)
    if (known !== undefined) return known
    const found = this.find(id)
    const content = found && this.#contentOf(found)
    const first = (content && this.#idsOfContents.get(content)) ?? id
    this.#firstIds.set(part, first)
    if (content) this.#idsOfContents.set(content, first)
    return first
  }

  /** Counts that the one which `id` leads to is read once more, with other headings in it. False if that is too much. */
  takeRoomToRepeat(id: string | undefined): boolean {
    const part = this.find(id)?.part
    if (part !== undefined) this.#repeatedText += this.#package.sizeOf(part)
    return this.#repeatedText <= mostText
  }

  #partOf(id: string | undefined): string | undefined {
    return id === undefined ? undefined : this.#relationships.get(id)?.target
  }

  #contentOf({ part, xml }: DecorationPart): string {
    return JSON.stringify([xml.children, this.#numberOfLinks(part)], (key, value) =>
      copyMarks.test(key) ? undefined : value,
    )
  }

  /** Parts that refer to the same by the same ids have the same number. Those of other formats may all share thousands. */
  #numberOfLinks(part: string): number {
    const relationships = this.#package.relationshipsOf(part)
    const known = this.#linkNumbers.get(relationships)
    if (known !== undefined) return known
    const text = JSON.stringify([...relationships])
    const number = this.#linkNumbers.get(text) ?? this.#linkNumbers.size
    this.#linkNumbers.set(text, number).set(relationships, number)
    return number
  }

  /** Counts the part among those that were opened. False for one that would be too much text. */
  #takeRoomFor(part: string): boolean {
    if (this.#opened.has(part)) return true
    const size = this.#package.sizeOf(part)
    if (this.#text + size > mostText) return false
    this.#text += size
    this.#opened.add(part)
    return true
  }
}
