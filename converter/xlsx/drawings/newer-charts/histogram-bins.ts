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

/** What a histogram shows of its values: `binning` is its `cx:binning`. */
export function countBins(values: readonly number[], binning: XmlElement): readonly HistogramBin[] {
  const sorted = values.toSorted((a, b) => a - b)
  const [lowest, highest] = [sorted[0], sorted.at(-1)]
  if (lowest === undefined || highest === undefined) return []
  const { underflow, overflow, intervalClosed } = binning.attributes
  const [below, above] = [readNumber(underflow), readNumber(overflow)]
  const [start, end] = [below ?? lowest, Math.max(below ?? lowest, above ?? highest)]
  const reach = Math.min(end - start, Number.MAX_VALUE)
  const width = Math.max(findWidth(sorted, reach, binning), reach / mostBins)
  const count = Math.min(mostBins, Math.max(1, Math.ceil(withoutDrift(reach / width))))
  const ends = Array.from({ length: count }, (_, at) => withoutDrift(start + (at + 1) * width))
  const isClosedAtLeft = intervalClosed === 'l'
  const last = ends.length - 1
  const isBefore = (value: number, at: number) =>
    isClosedAtLeft && at < last ? value < ends[at]! : value <= ends[at]!
  const counts = ends.map(() => 0)
  let [under, over, at] = [0, 0, 0]
  for (const value of sorted) {
    if (below !== undefined && value <= below) under++
    else if (above !== undefined && value > above) over++
    else {
      while (at < last && !isBefore(value, at)) at++
      counts[at]!++
    }
  }
  const name = (index: number) => {
    const [from, to] = [index ? ends[index - 1]! : withoutDrift(start), ends[index]!]
    const opens = isClosedAtLeft || (index === 0 && below === undefined) ? '[' : '('
    return `${opens}${from}, ${to}${isClosedAtLeft && index < last ? ')' : ']'}`
  }
  return [
    ...(below === undefined ? [] : [{ name: `≤ ${below}`, count: under }]),
    ...counts.map((own, index) => ({ name: name(index), count: own })),
    ...(above === undefined ? [] : [{ name: `> ${above}`, count: over }]),
  ]
}

/** The file's own, or by Scott's rule: the more the values are alike, the narrower. */
function findWidth(sorted: readonly number[], reach: number, binning: XmlElement): number {
  const size = readNumber(childValue(binning, 'cx:binSize') ?? textOf(binning, 'cx:binSize'))
  if (size && size > 0) return size
  const count = readNumber(childValue(binning, 'cx:binCount') ?? textOf(binning, 'cx:binCount'))
  if (count && count >= 1) return reach / Math.round(count) || 1
  const mean = sorted.reduce((sum, value) => sum + value, 0) / sorted.length
  const spread = sorted.reduce((sum, value) => sum + (value - mean) ** 2, 0)
  const deviation = Math.sqrt(spread / Math.max(1, sorted.length - 1))
  const width = (3.49 * deviation) / Math.cbrt(sorted.length)
  // All values may be the same, or too large to be squared.
  return width > 0 && Number.isFinite(width) ? Number(width.toPrecision(2)) : reach || 1
}

const textOf = (parent: XmlElement, name: string) =>
  childElement(parent, name)?.children.join('') || undefined
