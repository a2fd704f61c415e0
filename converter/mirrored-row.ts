import type { NodeJson } from './document-json.ts'

/**
 * The cells of a row in a table whose first column is the rightmost. A merged cell stays before the empty ones that follow
 * it for the other columns that it covers.
 */
export function mirrored(cells: readonly NodeJson[]): NodeJson[] {
  const groups: NodeJson[][] = []
  for (let i = 0; i < cells.length; i += groups.at(-1)!.length) {
    groups.push(cells.slice(i, i + Number(cells[i]?.attrs?.colspan ?? 1)))
  }
  return groups.reverse().flat()
}
