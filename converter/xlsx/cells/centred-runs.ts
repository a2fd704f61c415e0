/*
 * Finds centred texts that spread over empty cells to their right, row by row, and leaves out
 * those that share a cell with a merged area.
 */
import type { Area } from '../area.ts'
import type { CellStyles } from '../styles/cell-styles.ts'
import type { CellTable } from './read-cells.ts'

/** More come from damaged files. */
const mostRuns = 1000

/** The cells across which a text is centred without being merged with them. */
export function findCentredRuns(
  cells: CellTable,
  styles: CellStyles,
  merged: readonly Area[],
): Area[] {
  if (!styles.centresAcross) return []
  const runs: Area[] = []
  for (const [name, line] of Object.entries(cells)) {
    const row = Number(name)
    let run: { top: number; left: number; bottom: number; right: number } | undefined
    for (const [key, { s, v }] of Object.entries(line)) {
      const col = Number(key)
      const isAcross = styles.formatOf(s).alignment.across === true
      if (isAcross && run && v === undefined && col === run.right + 1) {
        run.right = col
        // Added once, when a second cell joins; later ones widen the same object in the list. A
        // text in column 2 with fitting empty cells in 3 and 4 is added at 3 and ends at 4.
        if (col === run.left + 1) runs.push(run)
      } else {
        run =
          isAcross && v !== undefined ? { top: row, left: col, bottom: row, right: col } : undefined
      }
    }
    // Checked after whole rows, so the last row may take the list past the limit.
    if (runs.length >= mostRuns) break
  }
  return runs.filter(run => !merged.some(area => overlaps(area, run)))
}

const overlaps = (a: Area, b: Area): boolean =>
  a.top <= b.bottom && b.top <= a.bottom && a.left <= b.right && b.left <= a.right
