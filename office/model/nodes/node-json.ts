import type { AttrValues } from '../attrs/attr-values.ts'
import type { MarkJson } from '../marks/mark-json.ts'

/** A node as documents store it. The members are written in this order, and only when they say something. */
export interface NodeJson {
  readonly type: string
  readonly attrs?: AttrValues
  readonly content?: readonly NodeJson[]
  readonly marks?: readonly MarkJson[]
  readonly text?: string
}

/** Content cut out of a tree, see `Slice`. */
export interface SliceJson {
  /** null for an empty slice */
  readonly content: readonly NodeJson[] | null
  /** how many levels of nodes are cut open at the start and at the end; 0 when missing */
  readonly openLeft?: number
  readonly openRight?: number
  /**
   * Document attributes that refer to the content by position, such as sections of pages. Only a slice that undoes a
   * deletion has them.
   */
  readonly places?: AttrValues
}
