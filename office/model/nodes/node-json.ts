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

export interface SliceJson {
  readonly content: readonly NodeJson[] | null
  readonly openLeft?: number
  readonly openRight?: number
  /**
   * Document attributes that refer to the content by position, such as sections of pages. Only a slice that undoes a
   * deletion has them.
   */
  readonly places?: AttrValues
}
