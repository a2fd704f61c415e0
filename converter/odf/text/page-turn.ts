/** A block that begins a page. */
export interface PageTurn {
  /** the name of the master whose pages begin; undefined for a mere page break */
  readonly master: string | undefined
  /** whether it is the first block of the text */
  readonly isFirst: boolean
  /** the page number of the first one; undefined where the numbers go on */
  readonly number: number | undefined
  /** Whether everything since the last block with a master fits on one page, as on a title page. */
  readonly endsTitle: boolean
}
