import type { NodeJson } from './document-json.ts'

/** A row as it stands in a table whose first column is the rightmost. Merged cells still begin at their left. */
export function mirrored(cells: readonly NodeJson[]): NodeJson[] {
  const groups: NodeJson[][] = []
  for (let i = 0; i < cells.length; i += groups.at(-1)!.length) {
    groups.push(cells.slice(i, i + Number(cells[i]?.attrs?.colspan ?? 1)))
  }
  return groups.reverse().flat()
}
