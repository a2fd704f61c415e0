import type { MarkJson } from './mark-json.ts'

/** How a tree is written: one record for all its nodes and marks. */
export interface JsonConversionOptions {
  /**
   * The clipboard, or a replacement: content that a step brings into a document, without what only steps of their own set there,
   * such as the ids of comments. When absent, it is the document itself.
   */
  readonly target?: 'clipboard' | 'replace'
  /** for the clipboard: the marks in effect instead of the node's own */
  readonly useComputedStyle?: boolean
  readonly markFilter?: (mark: MarkJson) => boolean
  /** keeps the marks of comments and tracked changes on the clipboard */
  readonly preserveTrackings?: boolean
}

/** Takes the JSON text of a tree piece by piece. */
export interface JsonStreamWriter {
  write(text: string): Promise<unknown>
  /** the ids of every file that the written tree refers to */
  readonly file: string[]
}
