import type { ChartAxisJson } from './chart-json.ts'

/** Office programs rarely draw more lines across a chart. */
const MOST_STEPS = 10

export interface Extent {
  readonly low: number
  readonly high: number
}

/** How far the values reach; those in one place are drawn on top of each other when they are stacked. */
export function extentOf(
  rows: readonly (readonly (number | null)[])[],
  isStacked: boolean,
): Extent | undefined {
  let low = Number.POSITIVE_INFINITY
  let high = Number.NEGATIVE_INFINITY
  const note = (value: number) => {
    low = Math.min(low, value)
    high = Math.max(high, value)
  }
  if (!isStacked) for (const row of rows) for (const value of row) if (value !== null) note(value)
  const length = isStacked ? Math.max(0, ...rows.map(row => row.length)) : 0
  for (let place = 0; place < length; place++) {
    let [up, down] = [0, 0]
    for (const row of rows) {
      const value = row[place] ?? 0
      if (value > 0) up += value
      else down += value
    }
    note(up)
    note(down)
  }
  return low <= high && Number.isFinite(high - low) ? { low, high } : undefined
}

/**
 * Gives an axis the ends and steps that office programs choose when the file leaves them open: a step of 1,
 * 2 or 5, and a twentieth of the values' reach above them.
 */
export function scaleAxis(axis: ChartAxisJson | undefined, extent: Extent | undefined): void {
  if (!axis || !extent || axis.tickNumber || axis.scaling.logBase) return
  const { low, high } = extent
  const spread = high - low
  // Values close together are seen better without the way up to them.
  const isFar = low > 0 && spread < high / 6
  const start = axis.scaling.min ?? (isFar ? low - spread / 2 : Math.min(0, low))
  const top = axis.scaling.max ?? (high > 0 ? high + (high - start) / 20 : 0)
  const bottom = axis.scaling.min ?? (start < 0 ? start - (top - start) / 20 : start)
  if (!(top > bottom)) return
  let unit = 10 ** Math.floor(Math.log10((top - bottom) / MOST_STEPS))
  for (const factor of [2, 2.5, 2, 2, 2.5]) {
    if (stepsOf(bottom, top, unit) <= MOST_STEPS) break
    unit *= factor
  }
  axis.scaling.min ??= round(Math.floor(bottom / unit + tolerance) * unit)
  axis.scaling.max ??= round(Math.ceil(top / unit - tolerance) * unit)
  axis.tickNumber = Math.max(1, Math.round((axis.scaling.max - axis.scaling.min) / unit))
}

const tolerance = 1e-9

const stepsOf = (bottom: number, top: number, unit: number) =>
  Math.ceil(top / unit - tolerance) - Math.floor(bottom / unit + tolerance)

const round = (value: number) => Number(value.toPrecision(12))
