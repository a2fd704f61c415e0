import type { ArtRecord } from '../art/records.ts'
import type { CellFormatRecord } from './cell-format-record.ts'
import type { FontRecord } from './font-record.ts'
import type { FontedText, RecordReader, TextFormat } from './record-reader.ts'

export interface SheetRecord {
  readonly name: string
  /** bytes of the stream before its first record */
  readonly start: number
  readonly isHidden: boolean
  /** Charts and macros have sheets too. */
  readonly kind: number
}

export const sheetKind = { cells: 0, chart: 2 } as const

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

/** What formulas refer to by number: sheets, and names of other books */
export interface ExternalSheets {
  /** Per book: whether it is this workbook, and the names that it lends. */
  readonly books: readonly {
    readonly isOwn: boolean
    /** empty for damaged ones */
    readonly names: readonly string[]
  }[]
  readonly references: readonly {
    readonly book: number
    /** The first and last sheet by their places, from 0 on. Below 0 for none. */
    readonly first: number
    readonly last: number
  }[]
}

/** What all sheets share. */
export interface WorkbookGlobals {
  readonly text: TextFormat
  /** whether texts and records are written as before 1997 */
  readonly isOld: boolean
  readonly isDamaged: boolean
  readonly from1904: boolean
  /** of the computer that wrote the file, by its telephone code */
  readonly country: number
  /** who saved the file; some programs write their own name there */
  readonly author: string
  readonly fonts: readonly FontRecord[]
  readonly numberFormats: ReadonlyMap<number, string>
  readonly cellFormats: readonly CellFormatRecord[]
  /** "rrggbb", from colour 8 on */
  readonly palette: readonly string[]
  readonly sheets: readonly SheetRecord[]
  readonly texts: readonly FontedText[]
  /** Formulas know them by their places: a damaged one keeps its own. */
  readonly names: readonly (NameRecord | undefined)[]
  readonly external: ExternalSheets
  /** an archive with the theme, where it isn't that of 2007 */
  readonly theme?: Uint8Array | undefined
  /** by their number in drawings, which counts from 1 */
  readonly pictures: readonly ArtRecord[]
  /** what controls for macros say, one behind the other; a stream of its own, which `buildWorkbook` adds */
  readonly controls?: Uint8Array | undefined
}
