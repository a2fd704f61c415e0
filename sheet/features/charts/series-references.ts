import { RangeAddress } from '../../syntax/range-address.ts'
import { groupRanges } from './cell-lines.ts'
import type { RangeGrid } from './range-grid.ts'

/** The ranges of each series as texts. */
export interface SeriesReferences {
  readonly cat?: string
  readonly series: readonly { readonly tx: string; readonly val: string }[]
}

export interface TableLayout {
  /** Columns are series. */
  readonly isSwitched: boolean
  readonly hasCategories: boolean
  readonly hasNames: boolean
}

export function listSeriesReferences(
  grid: RangeGrid | undefined,
  ranges: readonly RangeAddress[],
  { isSwitched, hasCategories, hasNames }: TableLayout,
): SeriesReferences {
  const lines = groupRanges(grid, ranges, isSwitched).flatMap(group =>
    cutIntoLines(group, isSwitched),
  )
  const references = lines.map(line => splitName(line, hasNames, isSwitched))
  const [first, ...rest] = references
  return hasCategories ? { cat: first?.val ?? '', series: rest } : { series: references }
}

/** Cuts ranges that stand side by side into the rows that run through all of them, or the columns. */
function cutIntoLines(group: readonly RangeAddress[], isSwitched: boolean): RangeAddress[][] {
  const axis = isSwitched ? 'col' : 'row'
  const { from, to } = group[0]!
  return Array.from({ length: to[axis] - from[axis] + 1 }, (_, at) =>
    group.map(block => {
      const line = block.from[axis] + at
      return new RangeAddress(
        block.sheetInfo,
        { ...block.from, [axis]: line },
        { ...block.to, [axis]: line },
      )
    }),
  )
}

function splitName(line: readonly RangeAddress[], hasName: boolean, isSwitched: boolean) {
  if (!hasName) return { tx: '', val: joinLabels(line) }
  const axis = isSwitched ? 'row' : 'col'
  const [{ sheetInfo, from, to }, ...rest] = line as [RangeAddress, ...RangeAddress[]]
  const name = new RangeAddress(sheetInfo, from, from).toLabel()
  // The name may stand apart from the values, as a range of its own.
  if (from[axis] === to[axis]) return { tx: name, val: joinLabels(rest) }
  const values = new RangeAddress(sheetInfo, { ...from, [axis]: from[axis] + 1 }, to)
  return { tx: name, val: joinLabels([values, ...rest]) }
}

export function joinLabels(ranges: readonly RangeAddress[]): string {
  return ranges.map(range => range.toLabel()).join()
}
