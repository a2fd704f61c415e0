import type { NestedLists } from '../../shared/nested-lists.ts'

/** What a change did to others, for its undo: by sheet id, then by the name of the owner. */
export type CrossChanges = NestedLists<unknown>

/** Takes what the undo of a change needs. */
export interface CrossOutput {
  cross?: CrossChanges
  crossInfo?: CrossChanges
  [owner: string]: unknown
}
