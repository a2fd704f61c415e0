/** A block that begins a page. */
export interface PageTurn {
  /** whose pages begin; undefined for a mere page break */
  readonly master: string | undefined
  /** Whether no text is above it. */
  readonly isFirst: boolean
  /** what the first of them counts as; undefined where the numbers go on */
  readonly number: number | undefined
  /** Whether everything since the last block with a master fits on one page, as on a title page. */
  readonly endsTitle: boolean
}
