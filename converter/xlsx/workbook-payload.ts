/** What the spreadsheet view takes. */
export interface WorkbookPayload {
  readonly object_id: string
  readonly content: {
    readonly index: object
    readonly data?: undefined
    readonly [key: string]: unknown
  }
}
