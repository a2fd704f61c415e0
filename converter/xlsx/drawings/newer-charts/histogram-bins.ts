import { withoutDrift } from '#common/without-drift.ts'
import { childValue, readNumber } from '../../../drawing/chart/child-values.ts'
import { childElement, type XmlElement } from '../../../xml/xml-element.ts'

/** Values that lie between two ends, counted. */
export interface HistogramBin {
  readonly name: string
  readonly count: number
}

/** Beyond that no column could be told from the next. */
const mostBins = 1000

/** Where the bins of a histogram lie. */
interface BinEdges {
  readonly start: number
  /** of each bin, from the lowest on */
  readonly ends: readonly number[]
  /** Values up to `below` have a bin of their own, and so do those beyond `above`. */
  readonly below: number | undefined
  readonly above: number | undefined
  /** A value on an edge belongs to the bin that begins there. */
  readonly isClosedAtLeft: boolean
}

/** What a histogram shows of its values: `binning` is its `cx:binning`. */
export function countBins(values: readonly number[], binning: XmlElement): readonly HistogramBin[] {
  const sorted = values.toSorted((a, b) => a - b)
  const edges = findEdges(sorted, binning)
  if (!edges) return []
  const { below, above } = edges
  const isUnder = (value: number) => below !== undefined && value <= below
  const isOver = (value: number) => above !== undefined && value > above && !isUnder(value)
  const between = sorted.filter(value => !isUnder(value) && !isOver(value))
  const counts = countBetween(between, edges)
  return [
    ...(below === undefined ? [] : [{ name: `≤ ${below}`, count: sorted.filter(isUnder).length }]),
    ...counts.map((count, at) => ({ name: nameBin(at, edges), count })),
    ...(above === undefined ? [] : [{ name: `> ${above}`, count: sorted.filter(isOver).length }]),
  ]
}

/** Undefined without values. */
function findEdges(sorted: readonly number[], binning: XmlElement): BinEdges | undefined {
  const [lowest, highest] = [sorted[0], sorted.at(-1)]
  if (lowest === undefined || highest === undefined) return undefined
  const { underflow, overflow, intervalClosed } = binning.attributes
  const [below, above] = [readNumber(underflow), readNumber(overflow)]
  const [start, end] = [below ?? lowest, Math.max(below ?? lowest, above ?? highest)]
  const reach = Math.min(end - start, Number.MAX_VALUE)
  const width = Math.max(findWidth(sorted, reach, binning), reach / mostBins)
  const count = Math.min(mostBins, Math.max(1, Math.ceil(withoutDrift(reach / width))))
  // The outer bins may leave nothing between them.
  const isAllOutside = below !== undefined && above !== undefined && above <= below
  const ends = Array.from({ length: isAllOutside ? 0 : count }, (_, at) =>
    withoutDrift(start + (at + 1) * width),
  )
  return { start, ends, below, above, isClosedAtLeft: intervalClosed === 'l' }
}

/** The last bin has the values on both of its edges. */
function countBetween(sorted: readonly number[], { ends, isClosedAtLeft }: BinEdges): number[] {
  const last = ends.length - 1
  const isBefore = (value: number, at: number) =>
    isClosedAtLeft && at < last ? value < ends[at]! : value <= ends[at]!
  const counts = ends.map(() => 0)
  let at = 0
  for (const value of sorted) {
    while (at < last && !isBefore(value, at)) at++
    counts[at]!++
  }
  return counts
}

/** As in "[0, 5]" and "(5, 10]": a round bracket leaves its number out. */
function nameBin(at: number, { start, ends, below, isClosedAtLeft }: BinEdges): string {
  const [from, to] = [at > 0 ? ends[at - 1]! : withoutDrift(start), ends[at]!]
  // The bin below has the first edge, whichever side is closed.
  const hasStart = at === 0 ? below === undefined : isClosedAtLeft
  const hasEnd = !isClosedAtLeft || at === ends.length - 1
  return `${hasStart ? '[' : '('}${from}, ${to}${hasEnd ? ']' : ')'}`
}

/** The file's own, or by Scott's rule: the more the values are alike, the narrower. */
function findWidth(sorted: readonly number[], reach: number, binning: XmlElement): number {
  const size = readOwn(binning, 'cx:binSize')
  if (size && size > 0) return size
  const count = readOwn(binning, 'cx:binCount')
  if (count && count >= 1) return reach / Math.round(count) || 1
  const mean = sorted.reduce((sum, value) => sum + value, 0) / sorted.length
  const spread = sorted.reduce((sum, value) => sum + (value - mean) ** 2, 0)
  const deviation = Math.sqrt(spread / Math.max(1, sorted.length - 1))
  const width = (3.49 * deviation) / Math.cbrt(sorted.length)
  // All values may be the same, or too large to be squared.
  return width > 0 && Number.isFinite(width) ? Number(width.toPrecision(2)) : reach || 1
}

/** A number that stands in the `val` of its element, or is its text. */
const readOwn = (binning: XmlElement, name: 'cx:binSize' | 'cx:binCount') =>
  readNumber(
    childValue(binning, name) ?? (childElement(binning, name)?.children.join('') || undefined),
  )
