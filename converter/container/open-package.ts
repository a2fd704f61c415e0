/*
 * Indexes a ZIP archive by part key when it is opened, and unpacks, parses and looks up links only
 * on demand. Bytes go from `readBytes` to `#parse`; both charge the shared budget and turn a
 * failure into a console warning and undefined, so one bad part doesn't stop the others. Links are
 * first listed as the archive has them, then judged, and completed through `LostLinks` only where
 * the list is doubtful. Links are kept, unpacked bytes aren't.
 */
import { decodeXml, parseXml } from '../xml/parse-xml.ts'
import type { ElementTaker } from '../xml/tree-builder.ts'
import { wholeStart } from '../xml/whole-start.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { checksumOf } from './checksum.ts'
import { type Links, LostLinks, mayHaveLinks } from './lost-links.ts'
import { findMainPart } from './main-part.ts'
import type { OfficePackage, Relationship } from './office-package.ts'
import { partKey, relationshipsPartOf } from './part-name.ts'
import { readRelationships } from './read-relationships.ts'
import { ReadingBudget } from './reading-budget.ts'
import { unpackAhead, unpackedPart } from './unpack-ahead.ts'
import { unpackEntry } from './unpack-entry.ts'
import { readZipDirectory } from './zip-directory.ts'
import { maximalPartSize, type ZipEntry } from './zip-entry.ts'

/** How an XML text begins, also in UTF-16 */
const beginsLikeXml = /^(?:\xef\xbb\xbf|\xff\xfe|\xfe\xff)?\0?</

/** Reads the archive's directory; parts are unpacked when they are asked for. Throws for anything else. */
export function openPackage(bytes: Uint8Array, budget = new ReadingBudget()): OfficePackage {
  return new ZipPackage(bytes, budget)
}

class ZipPackage implements OfficePackage {
  readonly mainPart: string
  /**
   * What is unpacked ahead is kept under this very array, so `unpackAhead` and `readBytes` have to
   * pass the same object; a copy would find nothing.
   */
  readonly #bytes: Uint8Array
  /** by part key */
  readonly #entries = new Map<string, ZipEntry>()
  /** by the part that has them: each is asked for several times */
  readonly #relationships = new Map<string, Links>()
  /** the same as the file lists them */
  readonly #listedLinks = new Map<string, Links>()
  /** parts whose list of links is missing or may be damaged */
  readonly #withoutLinks = new Set<string>()
  #lostLinks: LostLinks | undefined

  constructor(
    bytes: Uint8Array,
    readonly budget: ReadingBudget,
  ) {
    this.#bytes = bytes
    // Of two entries with one name, the later one replaced the other.
    for (const entry of readZipDirectory(bytes, budget)) {
      this.#entries.set(partKey(entry.name), entry)
    }
    // Comes after the loop because parts can be looked up only once the entries are in. While it
    // runs, `mainPart` is still undefined.
    this.mainPart = findMainPart(this)
  }

  has(part: string): boolean {
    return this.#entries.has(partKey(part))
  }

  unpackAhead(part: string): Promise<void> {
    return unpackAhead(this.#bytes, part)
  }

  sizeOf(part: string): number {
    return this.#entries.get(partKey(part))?.size ?? 0
  }

  packedSizeOf(part: string): number {
    return this.#entries.get(partKey(part))?.packedSize ?? 0
  }

  readBytes(part: string): Uint8Array | undefined {
    const entry = this.#readableEntry(part)
    if (!entry) return undefined
    try {
      // Charged by the announced size before anything is unpacked, and again at each reading, also
      // when the bytes are ready ahead. A refusal throws and ends in the catch below.
      this.budget.unpack(entry.size)
      const ahead = unpackedPart(this.#bytes, part)
      if (ahead) return ahead
      return this.#unpack(part, entry)
    } catch (error) {
      console.warn(`"${part}" can't be unpacked.`, error)
      return undefined
    }
  }

  #unpack(part: string, entry: ZipEntry): Uint8Array | undefined {
    const { bytes, isCut, isWrong, surplus } = unpackEntry(this.#bytes, entry)
    this.budget.unpack(surplus)
    if (!isCut && !isWrong) return bytes
    // Four bytes suffice: the longest beginnings are a three-byte mark and "<", or a two-byte
    // mark, a zero and "<".
    const isXml = beginsLikeXml.test(String.fromCharCode(...bytes.subarray(0, 4)))
    const start = isXml ? wholeStart(bytes, isWrong) : bytes
    console.warn(`"${part}" is damaged: ${start.length} of its ${entry.size} bytes can be read.`)
    return start.length > 0 ? start : undefined
  }

  readXml(part: string, take?: ElementTaker): XmlElement | undefined {
    const bytes = this.readBytes(part)
    return bytes && this.#parse(part, bytes, take)
  }

  #parse(part: string, bytes: Uint8Array, take?: ElementTaker): XmlElement | undefined {
    try {
      this.budget.readText(bytes.length)
      return parseXml(bytes, this.budget, take)
    } catch (error) {
      console.warn(`"${part}" can't be read.`, error)
      return undefined
    }
  }

  relationshipsOf(part: string): Links {
    let known = this.#relationships.get(part)
    if (!known) {
      // `#listLinks` has to run first, as an argument here, because it fills `#withoutLinks`,
      // which `#completeLinks` asks.
      known = this.#completeLinks(part, this.#listLinks(part))
      this.#relationships.set(part, known)
    }
    return known
  }

  /**
   * What was found goes first and wins: with rId1 found and rId1 and rId2 listed, the result holds
   * the found rId1, then the listed rId2. The package itself, "", keeps its list as it is.
   */
  #completeLinks(part: string, listed: Links): Links {
    if (!part || !this.#hasLostLinks(part)) return listed
    this.#lostLinks ??= new LostLinks({
      names: [...this.#entries.values()].flatMap(({ name }) =>
        /\/$|\.rels$/i.test(name) ? [] : [name],
      ),
      // Not `relationshipsOf`, which would start completing links while links are being completed.
      linksOf: name => this.#soundLinks(name),
      readText: name => decodeXml(this.readBytes(name) ?? new Uint8Array()),
      hasLost: name => this.#hasLostLinks(name),
    })
    const found =
      part === this.mainPart
        ? this.#lostLinks.completeDocument(part)
        : this.#lostLinks.complete(part)
    // Whoever looks for a kind takes the first one.
    return new Map([...found, ...[...listed].filter(([id]) => !found.has(id))])
  }

  #hasLostLinks(part: string): boolean {
    return this.#withoutLinks.has(part) && (part === this.mainPart || mayHaveLinks(part))
  }

  #soundLinks(part: string): Links {
    const listed = this.#listLinks(part)
    if (!this.#withoutLinks.has(part)) return listed
    return new Map(
      [...listed].filter(([id, link]) => /^[\w.:-]+$/.test(id) && this.#leadsSomewhere(link)),
    )
  }

  #listLinks(part: string): Links {
    let links = this.#listedLinks.get(part)
    if (!links) {
      const list = relationshipsPartOf(part)
      const bytes = this.readBytes(list)
      links = readRelationships(bytes && this.#parse(list, bytes), part)
      // This compares objects, not contents: `wholeStart` must give back the very same array. A
      // list without links doesn't count as whole, so a part that has none enters `#withoutLinks`,
      // too.
      const isWhole = links.size > 0 && bytes && wholeStart(bytes, false) === bytes
      // A link that leads nowhere may have been written so: if the checksum matches, the list is
      // sound all the same. It is computed only when some link fails.
      const isSound =
        isWhole &&
        ([...links.values()].every(link => this.#leadsSomewhere(link)) ||
          this.#entries.get(partKey(list))?.checksum === checksumOf(bytes))
      if (!isSound) this.#withoutLinks.add(part)
      this.#listedLinks.set(part, links)
    }
    return links
  }

  /** Damage may have changed some letters of a link. */
  #leadsSomewhere({ type, target, external }: Relationship): boolean {
    return external || (/^\w+$/.test(type) && this.has(target))
  }

  /** A damaged directory may promise any size; that part alone is lost then. */
  #readableEntry(part: string): ZipEntry | undefined {
    // A larger entry reads as if it were missing, though `has` still says true and `sizeOf` still
    // gives its announced size.
    const entry = this.#entries.get(partKey(part))
    return entry && entry.size <= maximalPartSize ? entry : undefined
  }
}
