import type { PivotCellMeta } from '../../cell/pivot-cell-meta.ts'
import type { FilledCells, HyperlinkJson } from '../workbook/snapshot.ts'

/** The formula of a cell, as far as cells and sheets know it. */
export interface CellFormula {
  /** Address that the formula links to. */
  readonly href?: string | undefined
  /** It has no value yet, or an old one. */
  readonly needUpdate: boolean
  getStateJSON(): object
}

/** A hyperlink as the grid has it: with the address that a click opens. */
export interface HyperlinkState extends HyperlinkJson {
  readonly href: string
}

/** A cell's hyperlink, as far as cells know it. */
export interface CellLink {
  getId(): string
  getStateJSON(): HyperlinkState
  toJSON(): HyperlinkJson
}

/** The part of a conditional format that is laid over a cell's own style. Colours have no "#". */
export interface ConditionalStyle {
  readonly color?: string | null
  readonly bgColor?: string | null
  readonly bold?: boolean | null
  readonly italic?: boolean | null
  readonly strike?: boolean | null
  readonly underline?: boolean | null
}

/** What plugins keep with a cell. Each member belongs to one of them, which may narrow its type. */
export interface CellProperties {
  formulaItem?: CellFormula | undefined
  /** What the formula gave when its file was stored, for the formula's item to take. */
  storedResult?: number | string | boolean | undefined
  /** That result stands unless a cell that the formula reads has changed since. */
  keepsResult?: true
  /** The cells that the formula fills. */
  block?: FilledCells | undefined
  link?: CellLink | null | undefined
  pivot?: PivotCellMeta | null | undefined
  /** The direction of the cell's text, as last worked out. */
  dir?: 'ltr' | 'rtl' | undefined
  /** What the cell shows, as last worked out. */
  _text?: object | undefined
  /** Only apps set it. The cell then has a mark. */
  comment?: unknown
}

export type CellPropertyKey = keyof CellProperties
