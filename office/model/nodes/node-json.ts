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
}

// Control characters, which the model keeps as nodes of their own, and halves of surrogate pairs.
// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for
const unwritable = /[\u0000-\u001f\u007f]|\p{Surrogate}/u
const allUnwritable = new RegExp(unwritable, 'gu')

/** Blanks take the place of what can't be written, one for one: every position stays valid. */
export function sanitizeText(text: string): string {
  return unwritable.test(text) ? text.replace(allUnwritable, ' ') : text
}
