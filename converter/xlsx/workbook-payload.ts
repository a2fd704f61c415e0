/** What the spreadsheet view takes. */
export interface WorkbookPayload {
  readonly object_id: string
  readonly content: {
    readonly index: object
    /** Only documents and slides have it. */
    readonly data?: undefined
    readonly [key: string]: unknown
  }
}
