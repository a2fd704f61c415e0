import { viewOf } from '#common/view-of.ts'
import { type ArtRecord, findRecord, readRecords, recordType } from '../art/records.ts'
import { attempt } from '../attempt.ts'
import { BinaryView } from '../container/binary-view.ts'
import { joinBytes } from '../container/join-bytes.ts'
import type { ReadingBudget } from '../container/reading-budget.ts'
import { codePageCharset } from '../fonts/charsets.ts'
import {
  type CellFormatRecord,
  plainCellFormat,
  readCellFormat,
  readOldCellFormat,
  withExactColors,
} from './cell-format-record.ts'
import { cellReaders } from './cell-records.ts'
import { readColor } from './colors.ts'
import { readExactColors } from './exact-colors.ts'
import { type FontRecord, plainFont, readFont } from './font-record.ts'
import { addToChecksum } from './format-checksum.ts'
import { findLostSheets, findPartStarts } from './lost-sheets.ts'
import { mendTexts, readTexts, type SharedTexts, type TextRange } from './lost-texts.ts'
import { recordHeadSize } from './record-heads.ts'
import type { RecordReader, TextFormat } from './record-reader.ts'
import { laterHeadSize, listRecords, oldestVersion, RecordType, version1997 } from './records.ts'
import type {
  ExternalSheets,
  NameRecord,
  SheetRecord,
  WorkbookGlobals,
} from './workbook-globals.ts'

/** of a palette */
const mostColors = 56
/** The record always has 112 bytes, of which 3 stand before the letters. */
const mostAuthorLetters = 109

/** bytes of the record of a cell's format */
const formatSize = 24
const oldFormatSize = 20
/** Cells have two bytes for the number of theirs. */
const mostFormats = 0x1_0000

const hiddenBits = 3
const builtInName = 0x20
/** What stands for this workbook among the books that formulas refer to */
const ownBook = 0x401

export function readGlobals(
  bytes: Uint8Array,
  budget: ReadingBudget,
  usualVersion = 0,
): WorkbookGlobals {
  const version = readVersion(bytes) ?? usualVersion
  if (version < oldestVersion) throw new Error('The workbook is older than 1995.')
  const isOld = version < version1997
  const text = readTextFormat(bytes, isOld, budget)
  const draft = new Draft(isOld)
  // Where records go on behind the last damaged place
  let goesOnAt: number | undefined
  let lostSheet: number | undefined
  let listEnd = 0
  const tellDamage = (at: number) => {
    goesOnAt = at
  }
  let isListDamaged = false
  let lastType = 0
  let formatAt: number | undefined
  let isFirstFormatLost = false
  let textsAt: number | undefined
  let textRange: TextRange | undefined
  for (const { type, at, open } of listRecords(bytes, 0, text, budget, tellDamage)) {
    if (cellReaders.has(type) || type === RecordType.row) lostSheet ??= goesOnAt
    const isAtList = type === RecordType.sheet || lastType === RecordType.sheet
    if (isAtList && at === goesOnAt) isListDamaged = true
    lastType = type
    if (type === RecordType.sheet) listEnd = at
    if (type === RecordType.cellFormat) {
      if (formatAt === undefined) isFirstFormatLost = at === goesOnAt
      else if (goesOnAt !== undefined && goesOnAt > formatAt) {
        // They stand in a row.
        const passed = Math.round((at - formatAt) / (isOld ? oldFormatSize : formatSize))
        const lostCount = Math.min(passed - 1, mostFormats - draft.cellFormats.length)
        for (let lost = 0; lost < lostCount; lost++) draft.cellFormats.push(plainCellFormat)
      }
      formatAt = at
    }
    if (type === RecordType.sharedTexts) textsAt = at
    else if (type === RecordType.textPlaces) {
      textRange = { start: textsAt, end: at, places: open() }
    } else if (textsAt !== undefined) {
      textRange ??= { start: textsAt, end: at, places: undefined }
    }
    const read = readers[type] ?? (isOld ? undefined : laterReaders[type])
    if (read) attempt(`The record ${type} of the workbook`, () => read(draft, open()))
  }
  const {
    books,
    references,
    pictures,
    formatCount,
    formatSum,
    additionsFit,
    sharedTexts,
    ...globals
  } = draft
  // Each workbook has a sheet.
  const isDamaged = goesOnAt !== undefined || draft.sheets.length === 0
  if (isFirstFormatLost) {
    const lostCount = Math.max(0, formatCount - globals.cellFormats.length)
    globals.cellFormats.unshift(...Array.from({ length: lostCount }, () => plainCellFormat))
  }
  // All sheets follow their list: others are what a damaged place looks like.
  const listed = globals.sheets.filter(({ start }) => start > listEnd)
  const areListedThere = isDamaged && areAllThere(bytes, listed)
  return {
    ...globals,
    isDamaged,
    // Others than those that are listed were deleted.
    sheets:
      isDamaged && (isListDamaged || !areListedThere)
        ? findLostSheets(bytes, listed, areListedThere ? undefined : lostSheet)
        : globals.sheets,
    texts: sharedTexts.areWhole
      ? sharedTexts.texts
      : mendTexts(sharedTexts, bytes, text, textRange),
    text,
    external: { books, references },
    pictures: readPictures(joinBytes(pictures)),
  }
}

function areAllThere(bytes: Uint8Array, sheets: readonly SheetRecord[]): boolean {
  const starts = new Set(Array.from(findPartStarts(bytes), ({ at }) => at))
  return sheets.length > 0 && sheets.every(({ start }) => starts.has(start))
}

/** The first record begins with it, behind its type and size. Where that is damaged, others of its kind tell it, too. */
function readVersion(bytes: Uint8Array): number | undefined {
  const view = viewOf(bytes)
  const isWhole = bytes.length > 8 && view.getUint16(0, true) === RecordType.start
  if (isWhole) return view.getUint16(recordHeadSize, true)
  const [start] = findPartStarts(bytes)
  return start?.version
}

/** Throws for a workbook that needs a password. */
function readTextFormat(bytes: Uint8Array, isOld: boolean, budget: ReadingBudget): TextFormat {
  let text: TextFormat = { charset: isOld ? 'windows-1252' : undefined }
  for (const { type, open } of listRecords(bytes, 0, text, budget)) {
    if (type === RecordType.password) throw new Error('The workbook has a password.')
    if (type === RecordType.charset && isOld) {
      text =
        attempt('The character set', () => ({ charset: codePageCharset(open().u16()) })) ?? text
    }
  }
  return text
}

/** The workbook as far as it is read. */
class Draft {
  from1904 = false
  country = 0
  author = ''
  palette: readonly string[] = []
  sharedTexts: SharedTexts = { texts: [], count: 0, areWhole: false }
  references: ExternalSheets['references'] = []
  theme: Uint8Array | undefined
  /** of all cells, as programs since 2007 tell it */
  formatCount = 0
  /** the checksum of the formats so far */
  formatSum = 0
  /**
   * Whether the exact colours that later records have for the formats still fit them. A program before 2007 may have
   * changed the formats since, which their checksum tells.
   */
  additionsFit = false
  readonly fonts: FontRecord[] = []
  readonly numberFormats = new Map<number, string>()
  readonly cellFormats: CellFormatRecord[] = []
  readonly sheets: SheetRecord[] = []
  readonly names: (NameRecord | undefined)[] = []
  readonly books: { readonly isOwn: boolean; readonly names: string[] }[] = []
  /** the pieces of one stream, as it is cut into records */
  readonly pictures: Uint8Array[] = []

  constructor(readonly isOld: boolean) {}
}

type Readers = Readonly<Record<number, (draft: Draft, record: RecordReader) => void>>

/** What each kind of record adds. Things that others know by their place have one even where they are damaged. */
const readers: Readers = {
  [RecordType.dateMode](draft, record) {
    draft.from1904 = record.u16() === 1
  },
  [RecordType.country](draft, record) {
    // that of the program's language
    record.skip(2)
    draft.country = record.u16()
  },
  [RecordType.font]({ fonts }, record) {
    fonts.push(attempt('A font', () => readFont(record)) ?? plainFont)
    // The number 4 was never given to a font.
    if (fonts.length === 4) fonts.push(fonts[0]!)
  },
  [RecordType.numberFormat]({ numberFormats, isOld }, record) {
    const id = record.u16()
    numberFormats.set(id, record.text(isOld ? record.u8() : record.u16()))
  },
  [RecordType.cellFormat](draft, record) {
    const { cellFormats, isOld, formatSum } = draft
    draft.formatSum = addToChecksum(formatSum, record.clone().rest())
    const read = isOld ? readOldCellFormat : readCellFormat
    cellFormats.push(attempt('A cell format', () => read(record)) ?? plainCellFormat)
  },
  [RecordType.palette](draft, record) {
    draft.palette = readPalette(record)
  },
  [RecordType.sheet]({ sheets }, record) {
    sheets.push(readSheet(record, `Sheet${sheets.length + 1}`))
  },
  [RecordType.sharedTexts](draft, record) {
    draft.sharedTexts = readTexts(record)
  },
}

/** Files before 1997 write these in another way, or have none of them. */
const laterReaders: Readers = {
  [RecordType.author](draft, record) {
    const length = record.u16()
    // Some programs write the letters alone, not how many.
    if (length > mostAuthorLetters) return
    draft.author = record.text(length).trim()
  },
  [RecordType.pictures]({ pictures }, record) {
    pictures.push(record.rest())
  },
  [RecordType.name]({ names }, record) {
    names.push(attempt('A defined name', () => readName(record)))
  },
  [RecordType.externalBook]({ books }, record) {
    const isOwn = attempt('A book that formulas refer to', () => isOwnBook(record)) ?? false
    books.push({ isOwn, names: [] })
  },
  [RecordType.externalName]({ books }, record) {
    const name = attempt('A name of another book', () => {
      // flags, and the sheet that the name belongs to
      record.skip(6)
      return record.text(record.u8())
    })
    books.at(-1)?.names.push(name ?? '')
  },
  [RecordType.externalSheets](draft, record) {
    const references: ExternalSheets['references'][number][] = []
    // Those before a damaged one are known.
    draft.references = references
    for (let left = record.u16(); left > 0; left--) {
      references.push({ book: record.u16(), first: record.i16(), last: record.i16() })
    }
  },

  // What programs since 2007 add. Without it, the workbook looks as it does in older ones.
  [RecordType.formatChecksum](draft, record) {
    // unused
    record.skip(laterHeadSize + 2)
    draft.formatCount = record.u16()
    draft.additionsFit = record.u32() === draft.formatSum
  },
  [RecordType.formatAddition]({ cellFormats, additionsFit }, record) {
    // Two unused bytes stand before and behind the format's number.
    record.skip(laterHeadSize + 2)
    const index = record.u16()
    record.skip(2)
    const format = additionsFit ? cellFormats[index] : undefined
    if (format) cellFormats[index] = withExactColors(format, readExactColors(record))
  },
  [RecordType.theme](draft, record) {
    record.skip(laterHeadSize)
    const isOwn = record.u32() === 0
    if (isOwn) draft.theme = record.rest()
  },
}

function readPalette(record: RecordReader): string[] {
  return Array.from({ length: Math.min(record.u16(), mostColors) }, () => readColor(record))
}

/** Gives the sheet `otherName` where its own is damaged. */
function readSheet(record: RecordReader, otherName: string): SheetRecord {
  const start = record.u32()
  const isHidden = (record.u8() & hiddenBits) !== 0
  const kind = record.u8()
  const name = attempt("A sheet's name", () => record.text(record.u8())) ?? otherName
  return { start, isHidden, kind, name }
}

function readName(record: RecordReader): NameRecord {
  const isBuiltIn = (record.u16() & builtInName) !== 0
  // the key that starts a macro
  record.skip(1)
  const length = record.u8()
  const formulaSize = record.u16()
  // unused
  record.skip(2)
  const sheet = record.u16()
  // unused
  record.skip(4)
  const name = record.text(length)
  return { name, sheet, isBuiltIn, formulaSize, openFormula: () => record.clone() }
}

function readPictures(bytes: Uint8Array): readonly ArtRecord[] {
  const drawings = findRecord(readRecords(new BinaryView(bytes)), recordType.allDrawings)
  const list = drawings && findRecord(readRecords(drawings.content), recordType.pictures)
  return list ? readRecords(list.content) : []
}

/**
 * Other workbooks have the length of their path in place of this mark. Functions of add-ins count as a book, too, and have
 * another mark.
 */
function isOwnBook(record: RecordReader): boolean {
  // the number of its sheets
  record.skip(2)
  return record.u16() === ownBook
}
