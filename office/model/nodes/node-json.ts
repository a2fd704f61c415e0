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
  /** What else the document is to say of the content, by place. Only what undoes a deletion has it. */
  readonly places?: AttrValues
}
