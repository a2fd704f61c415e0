import type { MarkSet } from '../marks/mark-set.ts'
import type { Schema } from './schema.ts'

/** What types may ask a running parse. */
export interface RunningParse {
  readonly schema: Schema
  /** at the current element */
  readonly marks: MarkSet
  addMarks(marks: MarkSet): void
  /** The value of the current mark of that type. It may also be an attribute mark. */
  getMarkValue(name: string): unknown
  /** The schema's own parser for a subject such as lists. */
  getCustomParser(name: string): object | null
}

/** What a type sees of the parser that reads DOM into content. */
export interface ParseContext {
  readonly parser?: RunningParse
  readonly [key: string]: unknown
}
