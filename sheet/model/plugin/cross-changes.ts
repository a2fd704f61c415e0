import type { NestedLists } from '../../shared/nested-lists.ts'

/** What a change did to others, for its undo: by sheet id, then by the name of the owner. */
export type CrossChanges = NestedLists<unknown>

/** Takes what the undo of a change needs. Stored histories have the formulas of all sheets under two names. */
export interface CrossOutput {
  /** Formulas that changed as rows or columns were moved */
  cross?: CrossChanges
  /** Formulas that changed as a block of cells was moved or removed */
  crossInfo?: CrossChanges
  /** What the names, filters or pivot tables keep, each under a name of its own */
  [owner: string]: unknown
}
