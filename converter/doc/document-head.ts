import { attempt } from '../attempt.ts'
import { BinaryView, nothing } from '../container/binary-view.ts'
import type { StreamFile } from '../container/stream-file.ts'
import { eastAsianLanguageOf } from './east-asian-languages.ts'
import { charsetOfLanguage } from './language-charsets.ts'
import { modernFormat, modernList } from './older-modifiers.ts'

/** Where the head names each table, counted in pairs of a place and a length. */
export const tableNumbers = {
  styles: 1,
  footnoteReferences: 2,
  footnoteTexts: 3,
  commentReferences: 4,
  commentTexts: 5,
  sections: 6,
  headerTexts: 11,
  characterPages: 12,
  paragraphPages: 13,
  fonts: 15,
  bookmarkNames: 21,
  bookmarkStarts: 22,
  settings: 31,
  pieces: 33,
  commentAuthors: 36,
  commentRangeTags: 37,
  olderShapes: 38,
  olderHeaderShapes: 39,
  shapes: 40,
  headerShapes: 41,
  commentStarts: 42,
  commentEnds: 43,
  endnoteReferences: 46,
  endnoteTexts: 47,
  drawings: 50,
  changeAuthors: 51,
  boxTexts: 56,
  headerBoxTexts: 58,
  lists: 73,
  listUses: 74,
  commentDates: 112,
} as const

export type TableName = keyof typeof tableNumbers

/** The texts of a document follow each other in this order. */
const storyNames = [
  'body',
  'footnotes',
  'headers',
  'macros',
  'comments',
  'endnotes',
  'boxes',
  'headerBoxes',
] as const

export type StoryName = (typeof storyNames)[number]

/** Characters of the whole text, or bytes of the file. The last one isn't included. */
export interface TextRange {
  readonly from: number
  readonly to: number
}

/** The tables that files before 1997 have in the same form. */
const tablesOfOlderFiles: ReadonlySet<TableName> = new Set<TableName>([
  'styles',
  'footnoteReferences',
  'footnoteTexts',
  'sections',
  'headerTexts',
  'characterPages',
  'paragraphPages',
  'fonts',
  'settings',
  'pieces',
  'olderShapes',
  'olderHeaderShapes',
  'boxTexts',
  'headerBoxTexts',
])
/** In files before 1997, some numbers of other things stand before this table and those that follow. */
const firstLaterTable = tableNumbers.olderShapes
const bytesBetweenTables = 10

/** bytes of the authors of changes where there are none, as "Unknown" is always among them */
const sizeOfNoAuthors = 22

/** Bytes from its beginning to what the head says. */
export const headPlaces = {
  language: 0x06,
  flags: 0x0a,
  /** of a password, or how long the description of the encryption is */
  check: 0x0e,
  /** where the text lies that was there when the file was last saved as a whole */
  textStart: 0x18,
  textEnd: 0x1c,
  /** the first of the lists that follow each other up to the end of the head */
  lists: 0x20,
  olderStories: 0x34,
  eastAsianLanguage: 0x3c,
  olderTables: 0x58,
} as const
/** from the numbers of four bytes to the lengths of the texts */
export const bytesBeforeStories = 12

export const signature = 0xa5ec
/** Of Word 6 and 95, of which the East Asian editions have their own. */
export const olderSignatures: ReadonlySet<number> = new Set([0xa5dc, 0xa697, 0xa698, 0xa699])
/** Set in older files whose characters have two bytes, as all may have today. */
export const wideFlag = 0x1000
const quicklySavedFlag = 4
export const encryptedFlag = 0x100
export const secondTableFlag = 0x200

/** The name of the stream that has the tables, by the head's flags */
export const tablesStream = (flags: number): string =>
  flags & secondTableFlag ? '1Table' : '0Table'

/** What the beginning of an old Word file says of the rest. */
export class DocumentHead {
  /** the text, the formats of its characters and paragraphs, and the pictures of shapes */
  readonly main: BinaryView
  /** the tables */
  readonly tables: BinaryView
  /** pictures that stand in lines, and long formats */
  readonly data: BinaryView
  readonly stories: Readonly<Record<StoryName, TextRange>>
  /** Word 6 and 95 wrote shorter entries, and texts in the character set of their country. */
  readonly isOlder: boolean
  readonly #firstTable: number
  readonly #tableCount: number

  constructor(file: StreamFile) {
    const view = (name: string) => new BinaryView(file.read(name) ?? new Uint8Array())
    this.main = view('WordDocument')
    this.isOlder = olderSignatures.has(this.main.u16(0))
    if (!this.isOlder && this.main.u16(0) !== signature) {
      throw new Error('The file is no Word file, or one from before 1993.')
    }
    const flags = this.main.u16(headPlaces.flags)
    if (flags & encryptedFlag) throw new Error('The file is protected by a password.')
    if (this.isOlder) {
      this.tables = this.main
      this.data = this.main
      this.stories = readStories(this.main.from(headPlaces.olderStories))
      this.#tableCount = tableNumbers.headerBoxTexts + 1
      this.#firstTable = headPlaces.olderTables
      return
    }
    this.tables = view(tablesStream(flags))
    this.data = view('Data')

    // Three lists, each behind the number of its entries: numbers of two bytes, numbers of four, and the tables.
    const shorts = headPlaces.lists + 2
    const longs = shorts + 2 * this.main.u16(shorts - 2) + 2
    this.stories = readStories(this.main.from(longs + bytesBeforeStories))
    const tables = longs + 4 * this.main.u16(longs - 2) + 2
    this.#tableCount = this.main.u16(tables - 2)
    this.#firstTable = tables
  }

  /** Whether changes stand behind the text that was there when the file was last saved as a whole. The pieces say where. */
  get isQuicklySaved(): boolean {
    return (this.main.u16(headPlaces.flags) & quicklySavedFlag) !== 0
  }

  /** Bytes of each character in an older file. */
  get olderCharacterSize(): 1 | 2 {
    return this.main.u16(headPlaces.flags) & wideFlag ? 2 : 1
  }

  /** The character set of texts whose characters have one byte. */
  get charset(): string {
    return this.isOlder ? charsetOfLanguage(this.main.u16(headPlaces.language)) : 'windows-1252'
  }

  /** The East Asian language that the author's program was made for, if it was one. */
  get eastAsianLanguage(): string | undefined {
    return this.isOlder
      ? undefined
      : eastAsianLanguageOf(this.main.u16(headPlaces.eastAsianLanguage))
  }

  /** Whether some of the text may be there though it was deleted: programs kept who changed it. */
  get hasChanges(): boolean {
    return this.placeOf('changeAuthors').length > sizeOfNoAuthors
  }

  /** A list of modifiers in today's form. */
  modernList(list: BinaryView): BinaryView {
    return this.isOlder ? modernList(list) : list
  }

  /** Like `modernList`, for a list that begins with the number of a style. */
  modernFormat(format: BinaryView): BinaryView {
    return this.isOlder ? modernFormat(format) : format
  }

  /** Empty when the document has no such table, or none where the head says. */
  table(name: TableName): BinaryView {
    const read = () => {
      const { at, length } = this.placeOf(name)
      return length === 0 ? nothing : this.tables.part(at, length)
    }
    return attempt(`The table "${name}"`, read) ?? nothing
  }

  placeOf(name: TableName): { readonly at: number; readonly length: number } {
    const index = tableNumbers[name]
    const isKnown = index < this.#tableCount && (!this.isOlder || tablesOfOlderFiles.has(name))
    if (!isKnown) return { at: 0, length: 0 }
    const shift = this.isOlder && index >= firstLaterTable ? bytesBetweenTables : 0
    const entry = this.#firstTable + index * 8 + shift
    return { at: this.main.u32(entry), length: this.main.u32(entry + 4) }
  }
}

function readStories(lengths: BinaryView): Record<StoryName, TextRange> {
  const stories = {} as Record<StoryName, TextRange>
  let from = 0
  storyNames.forEach((name, index) => {
    const to = from + lengths.u32(index * 4)
    stories[name] = { from, to }
    from = to
  })
  return stories
}
