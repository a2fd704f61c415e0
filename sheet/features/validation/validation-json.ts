import type { Coord } from '../../range/coord.ts'

export const validationType = {
  LIST: 'list',
  DATE: 'date',
  DECIMAL: 'decimal',
  TEXT: 'text',
  CUSTOM: 'custom',
} as const

/** A rule as snapshots and commands have it. */
export interface ValidationJson {
  readonly validId?: string | undefined
  readonly type?: string | undefined
  /** "listRange" for a list whose items stand in cells. */
  readonly operator?: string | undefined
  /**
   * What the value is compared with, as a `RuleOperand`. For "listRange" the cells with the items, for "custom" the
   * formula.
   */
  readonly f1?: unknown
  readonly f2?: unknown
  /** The items of a list with commas between them. */
  readonly list?: string | undefined
  /** What a text rule looks for; with "=" it is a formula. */
  readonly text?: unknown
  /** The cells of a list have no arrow that opens it. */
  readonly hidesArrow?: boolean | undefined
  readonly showHelp?: boolean | undefined
  readonly message?: string | undefined
  /** What breaks the rule can't be entered. */
  readonly reject?: boolean | undefined
  /** For which cell the formulas are written, where the ranges don't tell. */
  readonly refCell?: Coord | undefined
  /** Labels, in snapshots alone. */
  readonly ranges?: readonly string[] | undefined
}

/** What a rule shows of its operands. */
export interface ValidationView {
  readonly displayF1: string
  readonly displayF2: string
  readonly displayList: readonly string[]
}

/** An item that a cell can take; an error has neither a value nor a format. */
export interface ListItem {
  readonly text: string
  readonly value?: unknown
  readonly formatCode?: string | null
}
