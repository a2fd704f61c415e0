/** Rows that a cell may reach down into: browsers allow no more. */
export const mostSpannedRows = 65_534

/** How many columns or rows an element of a table takes, by its attribute for that */
export function spanOf(text: string | undefined, most: number): number {
  return Math.min(Math.max(Number.parseInt(text ?? '', 10) || 1, 1), most)
}
