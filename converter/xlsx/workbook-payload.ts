/** What the spreadsheet view takes. */
export interface WorkbookPayload {
  /** The id under which an app stores a workbook and its pictures. Empty for one that comes from a file. */
  readonly object_id: string
  readonly content: {
    readonly index: object
    /** Only documents and slides have it. */
    readonly data?: undefined
    readonly [key: string]: unknown
  }
}
