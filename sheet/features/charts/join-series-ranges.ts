import { type Axis, otherAxis } from '../../range/coord.ts'
import { RangeAddress } from '../../syntax/range-address.ts'

/** The ranges that a series names for its categories, its name and its values, as files and older charts have them */
export interface SeriesRanges {
  readonly cat: readonly RangeAddress[]
  readonly tx: readonly RangeAddress[]
  readonly val: readonly RangeAddress[]
  /** On the second axis for values */
  readonly isSecond: boolean
}

/** The ranges of one series, or of several whose cells lie side by side */
type Block = RangeAddress[]

/**
 * One list of ranges that holds the table: the categories first, then the series, neighbours joined.
 * `along` is the axis along which a series runs.
 */
export function joinSeriesRanges(series: readonly SeriesRanges[], along: Axis): RangeAddress[] {
  const across = otherAxis(along)
  const blocks: Block[] = series.map(({ tx, val }) => withName(tx[0], val, along))
  const categories = series.find(({ cat }) => cat.length > 0)?.cat
  if (categories) {
    const hasNames = series.some(({ tx }) => tx.length > 0)
    const first = blocks[0]!
    blocks.unshift(hasNames ? withCorner(categories, first, along) : [...categories])
  }
  const kept: Block[] = []
  for (const block of blocks) {
    const former = kept.at(-1)
    // Each range must go on in the next series: joined by the first ranges alone, the cells of the others would be
    // lost.
    const isNext =
      former?.length === block.length &&
      former.every((range, at) => continues(range, block[at]!, along, across))
    if (isNext) {
      kept[kept.length - 1] = former.map((range, at) =>
        withEnds(range, across, range.from[across], block[at]!.to[across]),
      )
    } else {
      kept.push(block)
    }
  }
  return kept.flat()
}

/** The values with the name before them: as one range where the name stands right before the first value. */
function withName(
  name: RangeAddress | undefined,
  values: readonly RangeAddress[],
  along: Axis,
): Block {
  if (!name) return [...values]
  const [first, ...rest] = values as [RangeAddress, ...RangeAddress[]]
  // A name in another line than the values makes no grid with them, so the cell right before them stands for it.
  const isBefore = isSameSheet(name, first) && name.to[along] === first.from[along] - 1
  return isBefore
    ? [withEnds(first, along, first.from[along] - 1, first.to[along]), ...rest]
    : [name, ...values]
}

/** The categories, with the cell at the corner of the table before them: there their line meets that of the names. */
function withCorner(categories: readonly RangeAddress[], series: Block, along: Axis): Block {
  const [first, ...rest] = categories as [RangeAddress, ...RangeAddress[]]
  const start = series[0]!
  if (series.length === 1 || start.from[along] !== start.to[along]) {
    const begin = Math.max(0, first.from[along] - 1)
    return [withEnds(first, along, begin, first.to[along]), ...rest]
  }
  // The names are ranges of their own, so the corner must be one, too: only then do all ranges make a grid.
  const corner = { ...first.from, [along]: start.from[along] }
  return [new RangeAddress(first.sheetInfo, corner, corner), ...categories]
}

function continues(former: RangeAddress, next: RangeAddress, along: Axis, across: Axis): boolean {
  const isAligned = former.from[along] === next.from[along] && former.to[along] === next.to[along]
  // Series in the opposite order of their cells stay apart: joined, they would change places.
  const isNext = next.from[across] === former.to[across] + 1
  return isSameSheet(former, next) && isAligned && isNext
}

function isSameSheet(a: RangeAddress, b: RangeAddress): boolean {
  return a.sheetInfo?.sheetId === b.sheetInfo?.sheetId
}

function withEnds({ sheetInfo, from, to }: RangeAddress, axis: Axis, start: number, end: number) {
  return new RangeAddress(sheetInfo, { ...from, [axis]: start }, { ...to, [axis]: end })
}
