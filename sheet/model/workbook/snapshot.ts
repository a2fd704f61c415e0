import type { RangeArray } from '../../range/range-place.ts'
import type { ColAttributes, RowAttributes, SheetAttributes } from '../cells/line-attributes.ts'
import type { LocaleInfo } from '../locale/locale-data.ts'
import type { RichTextJson } from '../style/rich-text-value.ts'
import type { StyleJson } from '../style/style-json.ts'
import type { RuleJson } from './access.ts'
import type { ExternalLinksJson } from './links-json.ts'
import type { SheetCommentJson } from './sheet-comment.ts'

/** A list or object of a feature, which alone knows what is in it. */
export type FeatureJson = Readonly<Record<string, unknown>>

/** How many rows and columns of cells belong together. */
export interface BlockSize {
  readonly height: number
  readonly width: number
}

/** The cells that a formula fills. */
export interface FilledCells extends BlockSize {
  /** It fills as many as it gives values. These are the ones of its stored result. */
  readonly isOpen?: boolean
}

/** One cell. All is optional: a cell may exist without holding anything. */
export interface CellJson {
  /** Style. Without it the cell has the default one, whatever its row and column have. */
  readonly s?: number
  /** The value. A text that begins with "=" is a formula, unless the style has a quote prefix. */
  readonly v?: number | string | boolean | null | RichTextJson
  /** What the formula in `v` gave when its file was stored. */
  readonly r?: number | string | boolean
  /** `r` stands unless a cell that the formula reads has changed since. */
  readonly k?: boolean
  /** The cells that the formula in `v` fills, this one first. The others have what they showed. */
  readonly b?: FilledCells
  /** The note of the cell in older snapshots, now in `notes` of the sheet */
  readonly n?: string
}

/** Columns that are alike, counted from 1, both ends inside. */
export interface ColSpanJson extends ColAttributes {
  readonly start: number
  readonly end: number
}

export interface NoteJson {
  readonly row: number
  readonly col: number
  readonly text: string
}

export interface HyperlinkJson {
  readonly id: string
  readonly row: number
  readonly col: number
  readonly display: string
  /** A range of the workbook with its sheet's name, or an address. */
  readonly location: string
}

export type RangeJson = Readonly<RangeArray>

/** By row and column, each the decimal text of a number from 0. */
export type CellsJson = Record<string, Readonly<Record<string, CellJson | null>> | null>

/** What is said of rows, by row. */
export type RowsJson = Readonly<Record<string, RowAttributes>>

/** One sheet. Each absent or null member has a default. */
export interface SheetSnapshot {
  cfs?: readonly FeatureJson[] | null
  colCount?: number | null
  rowCount?: number | null
  rows?: RowsJson | null
  /** Older than `colSpans`, which counts where both are there. */
  cols?: Readonly<Record<string, ColAttributes>> | null
  colSpans?: readonly ColSpanJson[] | null
  global?: SheetAttributes | null
  drawing?: readonly FeatureJson[] | null
  filter?: FeatureJson | null
  fixedColumnLeft?: number | null
  fixedRowTop?: number | null
  mergeCells?: readonly RangeJson[] | null
  validation?: Readonly<Record<string, FeatureJson>> | null
  hyperlinks?: readonly HyperlinkJson[] | null
  rightToLeft?: boolean | null
  cells?: CellsJson | null
  notes?: readonly NoteJson[] | null
}

/** What the tab of a sheet shows. */
export interface SheetTabJson {
  readonly title: string
  /** six hex digits */
  readonly tabColor?: string | undefined
  readonly hidden?: boolean | undefined
  /** Always saved, never read */
  readonly deleted?: false
}

/**
 * Formulas that come from a file mean what they do in the program that wrote it, and so do those that are typed beside
 * them.
 */
export interface FileFormulas {
  /** In its texts, "3/2/2026" is the 3rd of February. */
  readonly isDayFirst: boolean
  /** Of the program that wrote it, such as "de", as far as the file tells. */
  readonly language?: string
}

export interface SnapshotIndex {
  /** Ids of the sheets in the order of their tabs. */
  order: readonly string[]
  readonly sheets: Readonly<Record<string, SheetTabJson>>
  /** Counts the sheets that were ever made, so that ids stay unique. */
  readonly maxIndex?: number
  readonly maxPivotIndex?: number
  readonly schemaVersion?: number
  /** False where no cell has to be computed. */
  readonly needsFormulas?: boolean
  readonly fileFormulas?: FileFormulas
  /** What the app says of its version when it saves. Never read here */
  readonly gcVer?: unknown
  readonly ver?: unknown
}

/** Formulas without "=" by the scope and the name that they are defined for. */
export type DefinedNamesJson = Readonly<Record<string, Readonly<Record<string, string>>>>

/** The lists must all be there; entry k has the id k + 1. */
export type StyleSnapshot = Required<StyleJson>

/** A whole workbook as one JSON object. Beside the members named here it has one for each sheet id. */
export interface WorkbookSnapshot {
  readonly index: SnapshotIndex
  readonly style: StyleSnapshot
  readonly define?: DefinedNamesJson | null
  readonly comment?: readonly SheetCommentJson[] | null
  readonly protection?: readonly RuleJson[] | null
  readonly externals?: ExternalLinksJson | null
  readonly pivotCaches?: readonly FeatureJson[] | null
  readonly pivotTables?: readonly FeatureJson[] | null
  readonly locale?: string
  readonly locale_info?: LocaleInfo
  [sheetId: `sh_${string}`]: SheetSnapshot
}

/** One sheet with the styles that it needs, both as JSON texts. */
export interface WorksheetContent {
  readonly ws: string
  readonly style?: string
  /** A sheet's name that its formulas shall replace by the new title. */
  readonly rewriteTitle?: string
}
