import type { Axis } from '../../range/coord.ts'
import type { RangeJson } from '../workbook/snapshot.ts'

/** What a column's cells must meet. Only the filter's plugin knows what is in it. */
export type FilterCondition = object

/** By column, from the first of the filter. The list may be shorter than the filter is wide. */
export type FilterConditions = (FilterCondition | null | undefined)[]

export interface FilterJson {
  readonly id: string
  readonly range: RangeJson | null
  readonly enabled: boolean
  readonly filters: readonly (FilterCondition | null)[]
  readonly name: string
  readonly isPrivate?: boolean
}

/** What a removal took from a filter, for its undo. */
export interface FilterRemoval {
  readonly filterId: string
  /**
   * Where lines were removed, the part of the filter's range that went with them, counted along `dim` from the first
   * removed line. Where cells were moved over the filter, its whole former range, counted from the sheet's start.
   */
  readonly range: RangeJson
  /** The first line that went: counted from the sheet's start or, where cells were moved over it, the filter's. */
  readonly index: number
  readonly amount: number
  readonly dim: Axis
  /** The conditions that went: those of the removed columns, or all where the filter lost its last row. */
  readonly filters?: FilterConditions
}

/** What a move of rows or columns took out of a filter, for its undo. */
export interface FilterMove {
  readonly filterId: string
  /** Offset in the former range. */
  readonly index: number
  readonly amount: number
  /** How far the filter's first line went back. */
  readonly shift: number
  readonly filters?: FilterConditions
}

/** A filter as it was before moved cells took it along as a whole */
export interface FormerFilter {
  readonly filterId: string
  /** The whole range, counted from the sheet's start. */
  readonly former: RangeJson
  readonly filters: FilterConditions
}

export type FilterUndo = FilterRemoval | FilterMove | FormerFilter

export interface LineChange {
  /** from the first row or column of the filter */
  readonly offset: number
  readonly count: number
}

export interface LineSwap {
  readonly offset: number
  /** These lines and the `count2` after them changed places. */
  readonly count1: number
  readonly count2: number
}

export type FilterEvents = {
  rangeChange: undefined
  insertRowRange: LineChange
  insertColRange: LineChange
  removeRowRange: LineChange
  removeColRange: LineChange
  moveRowRange: LineSwap
  moveColRange: LineSwap
  setCondition: { readonly offset: number }
}

/** A filter as the grid shows it: which columns have a condition. */
export interface FilterView {
  range?: string
  conditions?: boolean[]
}
