/** A sheet as its tab shows it. */
export interface TabRecord {
  readonly sheetId: string
  readonly title: string
  /** hexadecimal digits, or empty */
  readonly color: string
  /** Not read by the bar: whoever lists the tabs leaves out hidden sheets. */
  readonly hidden?: boolean
  readonly disabled?: boolean
  /** Marks the tab as changed. */
  readonly diff?: boolean
  /** The CSS colour of a mark */
  readonly highlight?: string | undefined
}
