import type { Size } from '#common/size.ts'

/** Text that runs down in columns. */
export interface Columns {
  readonly letters: 'mixed' | 'upright'
  /** the side at which the first column stands */
  readonly from: 'left' | 'right'
}

/** The columns of East Asian texts, in which other letters lie on their side. */
export const eastAsianColumns: Columns = { letters: 'mixed', from: 'right' }

const columnsByName: ReadonlyMap<string, Columns> = new Map([
  ['eaVert', eastAsianColumns],
  ['wordArtVert', { letters: 'upright', from: 'left' }],
  ['wordArtVertRtl', { letters: 'upright', from: 'right' }],
])

/** Whether `vert` has letters stand below each other. */
export const runsInColumns = (vert: string): boolean => columnsByName.has(vert)

/** The columns of a body of text in a shape of that size; undefined where it runs in lines (`vert`, `wrap`). */
export function columnsOf(
  { vert = '', wrap }: { readonly vert?: string; readonly wrap?: string },
  { width, height }: Size,
): Columns | undefined {
  const columns = columnsByName.get(vert)
  // A low shape has no room for all letters of a line below each other.
  const isLow = wrap === 'none' && width > height
  return columns?.letters === 'upright' && isLow ? undefined : columns
}
