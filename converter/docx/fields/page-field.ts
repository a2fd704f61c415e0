/** A number that each page has of its own. */
export interface PageField {
  readonly value: 'page' | 'pages' | 'sectionPages'
  /** the name of a number format, where the code asks for one */
  readonly format?: string
  /** what pages show instead of their number, where no format writes it so: a line for each page, from the first one on */
  readonly signs?: string
  /** what the last page shows instead, if that differs */
  readonly lastSign?: string
  /** what the page of a text that has no other one shows, if that differs from both */
  readonly onlySign?: string
  /** Its text was written with one run already. The others of its result, if it was cut into several, write nothing. */
  isWritten?: boolean
}
