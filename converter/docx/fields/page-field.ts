/** A number that each page has of its own. */
export interface PageField {
  readonly value: 'page' | 'pages' | 'sectionPages'
  /** the name of a number format, where the code asks for one */
  readonly format?: string
  /** what it shows on each page instead, from the first one on, and on the last one; see the mark `page_field` */
  readonly signs?: string
  readonly lastSign?: string
  /** Its text was written with one run already. The others of its result, if it was cut into several, write nothing. */
  isWritten?: boolean
}
