import type { DomParseContext } from '#office/editing/parsing/dom-parse-context.ts'

/** What a type sees of the parser that reads DOM into content. */
export interface ParseContext {
  /** the running parse */
  readonly parser?: DomParseContext
  readonly [key: string]: unknown
}
