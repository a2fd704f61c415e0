/** How references are read. */
export interface ReadingOptions {
  /** An empty cell gives null, not the empty text. */
  readonly keepNull?: boolean
  /** Empty cells of a range may be left out, so that it costs what it holds, not what it spans. */
  readonly skipEmpty?: boolean
  /** The formula takes over the number format of the first cell that has one. */
  readonly keepNfId?: boolean
  /** The formula takes over the link of the cell, unless it has one. */
  readonly keepLink?: boolean
}

/** What the readers of visible cells leave out. */
export interface VisibleReadingOptions extends ReadingOptions {
  readonly skipHiddenRow?: boolean
  readonly skipHiddenCol?: boolean
  /** Rows that the sheet's filter hides. */
  readonly skipFiltered?: boolean
  /** Cells that are subtotals themselves. */
  readonly skipSubtotal?: boolean
}

export const plainReading: ReadingOptions = {}
export const filledReading: ReadingOptions = { skipEmpty: true }
export const keepNullReading: ReadingOptions = { keepNull: true }
export const keepFormatReading: ReadingOptions = { keepNfId: true }
