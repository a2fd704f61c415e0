import type { ArtBox, Shape } from '../../art/shape.ts'
import { mostTableCells } from '../../drawing/drawing-limits.ts'
import type { PageSource } from '../page-source.ts'

/** Where columns or rows begin and end, in the group's own space, with their numbers from the first. */
type Edges = ReadonlyMap<number, number>

export interface Cell {
  readonly shape: Shape
  readonly box: ArtBox
  readonly column: number
  readonly row: number
  readonly columns: number
  readonly rows: number
}

/** the number that lines have among the kinds of shapes */
export const straightLine = 20

export function edgesOf(places: readonly number[]): Edges {
  const sorted = [...new Set(places)].sort((a, b) => a - b)
  return new Map(sorted.map((place, at) => [place, at]))
}

export function lengthsBetween(edges: Edges): readonly number[] {
  const places = [...edges.keys()]
  return places.slice(1).map((end, at) => end - places[at]!)
}

/** Undefined where they are too many, or lie over each other. */
export function findCells(shapes: readonly Shape[], lefts: Edges, tops: Edges): Cell[] | undefined {
  const width = lefts.size - 1
  if (width * (tops.size - 1) > mostTableCells) return undefined
  const taken = new Set<number>()
  const cells: Cell[] = []
  for (const shape of shapes) {
    const { box } = shape
    if (!box) continue
    const [column, row] = [lefts.get(box.left)!, tops.get(box.top)!]
    const columns = lefts.get(box.left + box.width)! - column
    const rows = tops.get(box.top + box.height)! - row
    for (let y = row; y < row + rows; y++) {
      for (let x = column; x < column + columns; x++) {
        const place = y * width + x
        if (taken.has(place)) return undefined
        taken.add(place)
      }
    }
    if (columns > 0 && rows > 0) cells.push({ shape, box, column, row, columns, rows })
  }
  return cells
}

/** Lines by the upper or left edge of a cell that they run along, or by the corner of one that they cross: "above 0 20" */
export function findLines(
  members: readonly Shape[],
  lefts: Edges,
  tops: Edges,
  { deck }: PageSource,
): ReadonlyMap<string, Shape> {
  const lines = new Map<string, Shape>()
  for (const line of members) {
    if (!line.box || line.preset !== straightLine) continue
    const { left, top, width, height } = line.box
    if (width > 0 && height > 0 && tops.has(top + height)) {
      lines.set(`${line.flipH === line.flipV ? 'down' : 'up'} ${left} ${top}`, line)
      continue
    }
    const isLying = width > 0
    const edges = isLying ? lefts : tops
    deck.budget.addElements(edges.size)
    for (const at of edges.keys()) {
      if (isLying && at >= left && at < left + width) lines.set(`above ${at} ${top}`, line)
      if (!isLying && at >= top && at < top + height) lines.set(`beside ${left} ${at}`, line)
    }
  }
  return lines
}
