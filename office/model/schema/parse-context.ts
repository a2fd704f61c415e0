import type { MarkSet } from '../marks/mark-set.ts'
import type { Schema } from './schema.ts'

/** A running parse, as far as types ask it. */
export interface RunningParse {
  readonly schema: Schema
  /** at the current element */
  readonly marks: MarkSet
  addMarks(marks: MarkSet): void
  /** Of the current mark of the type, also of one that formats blocks. */
  getMarkValue(name: string): unknown
  /** What a schema has to read a subject of its own, such as lists. */
  getCustomParser(name: string): object | null
}

/** What a type sees of the parser that reads DOM into content. */
export interface ParseContext {
  readonly parser?: RunningParse
  readonly [key: string]: unknown
}
