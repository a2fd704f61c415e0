import { type ArtRecord, findRecord, readRecords, recordType } from '../art/records.ts'
import { BinaryView } from '../container/binary-view.ts'
import { joinBytes } from '../container/join-bytes.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { codePageCharset } from '../fonts/charsets.ts'
import { readColor } from './colors.ts'
import type { RecordReader, TextFormat } from './record-reader.ts'
import { listRecords, RecordType } from './records.ts'

export interface FontRecord {
  readonly name: string
  /** pt */
  readonly size: number
  readonly color: number
  readonly isBold: boolean
  readonly isItalic: boolean
  readonly isStruck: boolean
  /** 1 above the others, 2 below them */
  readonly position: number
  readonly isUnderlined: boolean
}

export interface SheetRecord {
  readonly name: string
  /** bytes of the stream before its first record */
  readonly start: number
  readonly isHidden: boolean
  /** Charts and macros have sheets too. */
  readonly kind: number
}

export const sheetKind = { cells: 0, chart: 2 } as const

export interface SharedText {
  readonly text: string
  readonly runs: readonly (readonly [from: number, font: number])[]
}

/** A defined name. Its formula is read when all names are there. */
export interface NameRecord {
  readonly name: string
  /** From 1; 0 for a name of the whole workbook. */
  readonly sheet: number
  /** One of the names that the program keeps for itself. */
  readonly isBuiltIn: boolean
  readonly formulaSize: number
  openFormula(): RecordReader
}

/** What formulas mean by the sheets that they name. */
export interface ExternalSheets {
  /** Per book: whether it is this workbook, and the names that it lends. */
  readonly books: readonly { readonly isOwn: boolean; readonly names: readonly string[] }[]
  readonly references: readonly {
    readonly book: number
    readonly first: number
    readonly last: number
  }[]
}

interface BorderRecord {
  readonly style: number
  readonly color: number
}

export interface CellFormatRecord {
  readonly font: number
  readonly numberFormat: number
  readonly horizontal: number
  readonly vertical: number
  readonly wraps: boolean
  /** Up to 90 degrees counterclockwise, then from 91 on clockwise; 255 for letters below each other. */
  readonly rotation: number
  readonly shrinks: boolean
  readonly indent: number
  /** 1 from left to right, 2 from right to left */
  readonly readingOrder: number
  /** Left, right, top, bottom. */
  readonly borders: readonly BorderRecord[]
  /** from corner to corner */
  readonly diagonal?: BorderRecord & { readonly isDown: boolean; readonly isUp: boolean }
  readonly pattern: number
  readonly patternColor: number
  readonly groundColor: number
}

/** What all sheets share. */
export interface WorkbookGlobals {
  readonly text: TextFormat
  readonly isOld: boolean
  readonly from1904: boolean
  readonly fonts: readonly FontRecord[]
  readonly numberFormats: ReadonlyMap<number, string>
  readonly cellFormats: readonly CellFormatRecord[]
  /** "rrggbb", from colour 8 on */
  readonly palette: readonly string[]
  readonly sheets: readonly SheetRecord[]
  readonly texts: readonly SharedText[]
  readonly names: readonly NameRecord[]
  readonly external: ExternalSheets
  /** by their number in drawings, which counts from 1 */
  readonly pictures: readonly ArtRecord[]
}

/** The files of 1997 and later say so; older ones write texts and some records in another way. */
const version1997 = 0x600
const oldestVersion = 0x500

export function readGlobals(bytes: Uint8Array, budget: ReadingBudget): WorkbookGlobals {
  const version = bytes.length > 8 ? bytes[4]! | (bytes[5]! << 8) : 0
  if (version < oldestVersion) throw new Error('The workbook is older than 1995.')
  const isOld = version < version1997
  let text: TextFormat = { charset: isOld ? 'windows-1252' : undefined }
  for (const { type, open } of listRecords(bytes, 0, text, budget)) {
    if (type === RecordType.password) throw new Error('The workbook has a password.')
    if (type === RecordType.charset && isOld) text = { charset: codePageCharset(open().u16()) }
  }

  const fonts: FontRecord[] = []
  const numberFormats = new Map<number, string>()
  const cellFormats: CellFormatRecord[] = []
  let palette: string[] = []
  const sheets: SheetRecord[] = []
  let texts: SharedText[] = []
  const names: NameRecord[] = []
  const books: { isOwn: boolean; names: string[] }[] = []
  let references: ExternalSheets['references'] = []
  let from1904 = false
  const pictures: Uint8Array[] = []
  for (const { type, open } of listRecords(bytes, 0, text, budget)) {
    const record = open()
    if (type === RecordType.dateMode) from1904 = record.u16() === 1
    else if (type === RecordType.font) {
      fonts.push(readFont(record))
      // The number 4 was never given to a font.
      if (fonts.length === 4) fonts.push(fonts[0]!)
    } else if (type === RecordType.numberFormat) {
      const id = record.u16()
      numberFormats.set(id, record.text(isOld ? record.u8() : record.u16()))
    } else if (type === RecordType.cellFormat) {
      cellFormats.push(isOld ? readOldCellFormat(record) : readCellFormat(record))
    } else if (type === RecordType.palette) palette = readPalette(record)
    else if (type === RecordType.sheet) sheets.push(readSheet(record))
    else if (type === RecordType.sharedTexts) texts = readTexts(record)
    else if (isOld) continue
    else if (type === RecordType.pictures) pictures.push(record.rest())
    else if (type === RecordType.name) names.push(readName(open))
    else if (type === RecordType.externalBook) books.push({ isOwn: isOwnBook(record), names: [] })
    else if (type === RecordType.externalName) {
      record.skip(6)
      books.at(-1)?.names.push(record.text(record.u8()))
    } else if (type === RecordType.externalSheets) {
      references = Array.from({ length: record.u16() }, () => ({
        book: record.u16(),
        first: record.i16(),
        last: record.i16(),
      }))
    }
  }
  return {
    text,
    isOld,
    from1904,
    fonts,
    numberFormats,
    cellFormats,
    palette,
    sheets,
    texts,
    names,
    external: { books, references },
    pictures: readPictures(joinBytes(pictures)),
  }
}

function readFont(record: RecordReader): FontRecord {
  const size = record.u16() / 20
  const flags = record.u16()
  const color = record.u16()
  const weight = record.u16()
  const position = record.u16()
  const isUnderlined = record.u8() !== 0
  record.skip(3)
  return {
    name: record.text(record.u8()),
    size,
    color,
    isBold: weight >= 600,
    isItalic: (flags & 2) !== 0,
    isStruck: (flags & 8) !== 0,
    position,
    isUnderlined,
  }
}

function readCellFormat(record: RecordReader): CellFormatRecord {
  const font = record.u16()
  const numberFormat = record.u16()
  record.skip(2)
  const alignment = record.u8()
  const rotation = record.u8()
  const indents = record.u8()
  record.skip(1)
  const sides = record.u32()
  const more = record.u32()
  const fill = record.u16()
  const border = (style: number, color: number) => ({ style: style & 15, color: color & 127 })
  return {
    font,
    numberFormat,
    ...readAlignment(alignment),
    rotation,
    shrinks: (indents & 16) !== 0,
    indent: indents & 15,
    readingOrder: indents >> 6,
    borders: [
      border(sides, sides >> 16),
      border(sides >> 4, sides >> 23),
      border(sides >> 8, more),
      border(sides >> 12, more >> 7),
    ],
    diagonal: {
      ...border(more >> 21, more >> 14),
      isDown: (sides & (1 << 30)) !== 0,
      isUp: (sides & (1 << 31)) !== 0,
    },
    pattern: more >>> 26,
    patternColor: fill & 127,
    groundColor: (fill >> 7) & 127,
  }
}

function readOldCellFormat(record: RecordReader): CellFormatRecord {
  const font = record.u16()
  const numberFormat = record.u16()
  record.skip(2)
  const alignment = record.u8()
  record.skip(1)
  const fill = record.u32()
  const sides = record.u32()
  const border = (style: number, color: number) => ({ style: style & 7, color: color & 127 })
  return {
    font,
    numberFormat,
    ...readAlignment(alignment),
    rotation: 0,
    shrinks: false,
    indent: 0,
    readingOrder: 0,
    borders: [
      border(sides >> 3, sides >> 16),
      border(sides >> 6, sides >> 23),
      border(sides, sides >> 9),
      border(fill >> 22, fill >> 25),
    ],
    pattern: (fill >> 16) & 63,
    patternColor: fill & 127,
    groundColor: (fill >> 7) & 127,
  }
}

function readAlignment(bits: number): { horizontal: number; vertical: number; wraps: boolean } {
  return { horizontal: bits & 7, wraps: (bits & 8) !== 0, vertical: (bits >> 4) & 7 }
}

function readPalette(record: RecordReader): string[] {
  return Array.from({ length: Math.min(record.u16(), 56) }, () => readColor(record))
}

function readSheet(record: RecordReader): SheetRecord {
  const start = record.u32()
  const isHidden = (record.u8() & 3) !== 0
  const kind = record.u8()
  return { start, isHidden, kind, name: record.text(record.u8()) }
}

/** What comes after a damaged text is lost. */
function readTexts(record: RecordReader): SharedText[] {
  record.skip(4)
  const count = record.u32()
  const texts: SharedText[] = []
  try {
    while (texts.length < count) texts.push(record.richText())
  } catch (error) {
    console.warn(`Only ${texts.length} of ${count} texts can be read.`, error)
  }
  return texts
}

function readName(open: () => RecordReader): NameRecord {
  const record = open()
  const isBuiltIn = (record.u16() & 32) !== 0
  record.skip(1)
  const length = record.u8()
  const formulaSize = record.u16()
  record.skip(2)
  const sheet = record.u16()
  record.skip(4)
  const name = record.text(length)
  const openFormula = () => {
    const again = open()
    again.skip(14)
    again.text(length)
    return again
  }
  return { name, sheet, isBuiltIn, formulaSize, openFormula }
}

function readPictures(bytes: Uint8Array): readonly ArtRecord[] {
  const drawings = findRecord(readRecords(new BinaryView(bytes)), recordType.allDrawings)
  const list = drawings && findRecord(readRecords(drawings.content), recordType.pictures)
  return list ? readRecords(list.content) : []
}

/** Functions that came with additions to the program count as a book too, marked in another way. */
function isOwnBook(record: RecordReader): boolean {
  record.skip(2)
  return record.u16() === 0x401
}
