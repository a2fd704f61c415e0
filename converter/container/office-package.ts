import type { ElementTaker } from '../xml/tree-builder.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { ReadingBudget } from './reading-budget.ts'

export interface Relationship {
  /** the last part of the type's address: "image", "hyperlink", "header", "chart" */
  readonly type: string
  /** the part's name inside the package, or the address of something outside it */
  readonly target: string
  readonly external: boolean
}

/** An opened office file. Part names have no leading slash and compare in any letter case. */
export interface OfficePackage {
  /** Files inside this one are opened with its `inner` budget. */
  readonly budget: ReadingBudget
  /** The part that the package's own relationships call the document, such as "word/document.xml". */
  readonly mainPart: string
  /**
   * Undefined for a part that is missing, too large or no XML. Of a damaged one it has what stands before the damage. It
   * isn't kept: whoever needs it again keeps it. `take` gets elements as soon as they are read, and may keep them out of
   * the tree.
   */
  readXml(part: string, take?: ElementTaker): XmlElement | undefined
  /** Of a damaged text, what stands before the damage. */
  readBytes(part: string): Uint8Array | undefined
  has(part: string): boolean
  /** Makes reading a long part faster. */
  unpackAhead(part: string): Promise<void>
  /** Bytes after unpacking, 0 for a part that is missing. */
  sizeOf(part: string): number
  /** Bytes that the part takes in the file, 0 for a missing one. */
  packedSizeOf(part: string): number
  /** By relationship id. A part without relationships has none. */
  relationshipsOf(part: string): ReadonlyMap<string, Relationship>
}
