import { type Area, overlaps } from '../area.ts'
import type { CellStyles } from '../styles/cell-styles.ts'
import type { CellTable } from './read-cells.ts'

/** Texts of a sheet. Each is compared with all merged cells. */
const mostRuns = 1000

/** The cells across which a text is centred or repeated without being merged with them. */
export function findSpreadTexts(
  cells: CellTable,
  styles: CellStyles,
  merged: readonly Area[],
): Area[] {
  if (!styles.spreadsAcross) return []
  const wayOf = (id: number) => {
    const { across, f } = styles.formatOf(id).alignment
    return across ? 'centred' : f && 'repeated'
  }
  const runs: Area[] = []
  for (const [name, line] of Object.entries(cells)) {
    const row = Number(name)
    let way: ReturnType<typeof wayOf>
    let run: { top: number; left: number; bottom: number; right: number } | undefined
    for (const [key, { s, v }] of Object.entries(line)) {
      const col = Number(key)
      const own = wayOf(s)
      if (own && own === way && run && v === undefined && col === run.right + 1) {
        run.right = col
        // A text alone in its cell is no run: it becomes one with its second cell.
        if (col === run.left + 1) runs.push(run)
      } else {
        way = v === undefined ? undefined : own
        run = way && { top: row, left: col, bottom: row, right: col }
      }
    }
    if (runs.length >= mostRuns) break
  }
  return runs.filter(run => !merged.some(area => overlaps(area, run)))
}
