/** One displayed column. Widths are whole px. */
export interface FittedColumn {
  readonly width: number
  readonly minWidth: number
  /** The column keeps the width that its definition gives. */
  readonly isFixed: boolean
  /** The column takes no part in the scaling, but is the first to give up what is too much. */
  readonly isOmitted: boolean
}

/**
 * The columns' widths once they fill the container; unchanged where the rigid ones alone don't fit. The
 * flexible ones are scaled alike, then what is still too much is taken from those that can give it, and
 * what is left over is shared out.
 */
export function fitWidths(columns: readonly FittedColumn[], containerWidth: number): number[] {
  const widths = columns.map(column => column.width)
  const flexible = columns.flatMap((column, i) => (column.isFixed || column.isOmitted ? [] : [i]))
  const sumOf = (indexes: Iterable<number>) => {
    let sum = 0
    for (const index of indexes) sum += widths[index] ?? 0
    return sum
  }
  const total = () => sumOf(widths.keys())
  const flex = sumOf(flexible)
  if (containerWidth === 0 || containerWidth < total() - flex) return widths

  const adjustable = columns.flatMap((column, i) => (column.isOmitted ? [i] : []))
  let ratio = flex === 0 ? 0 : (containerWidth - total()) / flex
  for (const index of flexible) {
    const width = widths[index]!
    const minWidth = columns[index]!.minWidth
    const change = Math.floor(Math.abs(ratio) * width)
    const scaled = ratio > 0 ? width + change : width - change
    widths[index] = Math.max(scaled, minWidth)
    if (scaled >= minWidth) adjustable.push(index)
    // Raised to its minimum: the columns after it shrink more. Where all grow, they grow more,
    // which is taken back as excess below.
    else ratio += (Math.sign(ratio) || -1) * ((minWidth - scaled) / containerWidth)
  }

  let excess = total() - containerWidth
  for (const index of adjustable) {
    if (excess <= 0) break
    const spare = Math.max(widths[index]! - columns[index]!.minWidth, 0)
    const given = Math.min(excess, spare)
    widths[index]! -= given
    excess -= given
  }

  const shortfall = containerWidth - total()
  if (shortfall > 0 && flexible.length > 0) {
    const share = Math.floor(shortfall / flexible.length)
    const rest = shortfall % flexible.length
    for (const [place, index] of flexible.entries())
      widths[index]! += share + (place < rest ? 1 : 0)
  }
  return widths
}
