import type { NestedLists } from '../../shared/nested-lists.ts'

/** What a change did to others, for its undo: by sheet id, then by the name of the owner. */
export type CrossChanges = NestedLists<unknown>

/** Takes what the undo of a change needs. The formulas of all sheets have two names here, which histories keep. */
export interface CrossOutput {
  /** By moved rows or columns */
  cross?: CrossChanges
  /** By cells that were moved or removed as a block */
  crossInfo?: CrossChanges
  /** What the names, filters or pivot tables keep, each under a name of its own */
  [owner: string]: unknown
}
