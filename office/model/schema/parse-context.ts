/** What a type sees of the parser that reads DOM into content. */
export interface ParseContext {
  readonly parser?: object
  readonly [key: string]: unknown
}
