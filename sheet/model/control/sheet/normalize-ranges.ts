/*
 * Rewrites a set of ranges so that none overlap and neighbours are joined. Ranges of whole rows
 * are separated first, then those of whole columns, and what remains as cells is cut into
 * horizontal bands, joined sideways within each band and then downwards across bands. The joining
 * steps widen ranges in place, so all work is done on copies.
 */
import { RangeType } from '../../../range/range-place.ts'
import { separateDimensionRanges } from '../../../range/range-sets.ts'
import { SheetRange } from '../../../range/sheet-range.ts'

/** The same cells in as few ranges as rows and columns allow: whole rows, whole columns, then cells. */
export function normalizeRanges(ranges: readonly SheetRange[]): SheetRange[] {
  const copies = ranges.map(range => range.clone().normalize())
  const pick = (type: RangeType) => copies.filter(range => range.type === type)
  const others = copies.filter(({ type }) => type === RangeType.cell || type === RangeType.all)
  const rows = separateDimensionRanges(pick(RangeType.row), 'row', others)
  const cols = separateDimensionRanges(pick(RangeType.col), 'col', rows.cellRanges)
  return [...rows.dimRanges, ...cols.dimRanges, ...joinBelow(cutIntoBands(cols.cellRanges))]
}

/** Cuts the ranges wherever one begins or ends, and joins what then stands side by side. */
function cutIntoBands(ranges: readonly SheetRange[]): SheetRange[] {
  const waiting = [...ranges].sort((a, b) => a.from.row - b.from.row || a.from.col - b.from.col)
  // A range's last row counts as a cut one row later. A1:B2 and B2:C3 give the cuts 0, 1, 2 and 3,
  // and in the end A1:B1, A2:C2 and B3:C3.
  const cuts = new Set(waiting.flatMap(({ from, to }) => [from.row, to.row + 1]))
  const output: SheetRange[] = []
  let open: SheetRange[] = []
  let next = 0
  for (const cut of [...cuts].sort((a, b) => a - b)) {
    while (next < waiting.length && waiting[next]!.from.row < cut) open.push(waiting[next++]!)
    const band: SheetRange[] = []
    const rest: SheetRange[] = []
    for (const range of open) {
      const { from, to } = range
      // The row after its end is itself a cut, so such a range ends exactly at `cut - 1`, like the
      // others in the band.
      if (to.row < cut) {
        band.push(range)
        continue
      }
      band.push(new SheetRange(from.row, from.col, cut - 1, to.col, range.type))
      rest.push(new SheetRange(cut, from.col, to.row, to.col, range.type))
    }
    open = rest
    for (const range of joinBeside(band)) output.push(range)
  }
  return output
}

function joinBeside(band: readonly SheetRange[]): SheetRange[] {
  const joined: SheetRange[] = []
  for (const range of [...band].sort((a, b) => a.from.col - b.from.col)) {
    const last = joined.at(-1)
    // All ranges here span the same rows, so comparing columns is enough; the maximum keeps a wide
    // range from shrinking when a narrower one lies inside it.
    if (last && range.from.col <= last.to.col + 1) last.to.col = Math.max(last.to.col, range.to.col)
    else joined.push(range)
  }
  return joined
}

/** The ranges must be in order of their rows. */
function joinBelow(ranges: readonly SheetRange[]): SheetRange[] {
  const joined: SheetRange[] = []
  const lastByCols = new Map<string, SheetRange>()
  for (const range of ranges) {
    const key = `${range.from.col},${range.to.col}`
    const last = lastByCols.get(key)
    if (last && range.from.row <= last.to.row + 1) {
      last.to.row = Math.max(last.to.row, range.to.row)
      continue
    }
    joined.push(range)
    lastByCols.set(key, range)
  }
  return joined
}
