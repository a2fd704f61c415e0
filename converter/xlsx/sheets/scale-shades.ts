import type { Area } from '../area.ts'
import { labelOf } from './rule-operands.ts'
import { colorBetween, type Stop } from './scale-stops.ts'

/** Shades between two stops. Each is a rule, and every cell of the scale tries all of them. */
const shades = 8

interface Shade {
  /** six hex digits */
  readonly color: string
  /** A formula that holds for the numbers of this shade and of all higher ones. */
  test(cell: string): string
}

/**
 * A scale as rules that the engine knows, one for each shade, where formulas are still to give some of its numbers.
 * The highest numbers come first, as the first rule wins. Empty for a scale that can't be written so.
 */
export function listShades(stops: readonly Stop[], areas: readonly Area[]): readonly Shade[] {
  const ranges = areas.map(area => labelOf(area, '$')).join()
  const places = stops.map(stop => writePlace(stop, ranges))
  if (places.includes(undefined)) return []
  const isNumber = (cell: string) => `ISNUMBER(${cell})`
  const found: Shade[] = [{ color: stops[0]!.color.slice(1), test: isNumber }]
  for (let at = 1; at < stops.length; at++) {
    const [from, to] = [places[at - 1]!, places[at]!]
    for (let number = 1; number <= shades; number++) {
      const start = `${from}+(${to}-${from})*${(number - 0.5) / shades}`
      found.push({
        color: colorBetween(stops[at - 1]!.color, stops[at]!.color, number / shades),
        test: cell => `AND(${isNumber(cell)},${cell}>${start})`,
      })
    }
  }
  return found.reverse()
}

/** The number at which a stop stands, as a formula. `ranges` are parted by commas. */
function writePlace({ kind, value }: Stop, ranges: string): string | undefined {
  const [least, most] = [`MIN(${ranges})`, `MAX(${ranges})`]
  if (kind === 'min') return least
  if (kind === 'max') return most
  if (kind === 'percent') return `(${least}+(${most}-${least})*${value / 100})`
  if (kind !== 'percentile') return `(${value})`
  if (value === 50) return `MEDIAN(${ranges})`
  // PERCENTILE takes a single range.
  return ranges.includes(',') ? undefined : `PERCENTILE(${ranges},${value / 100})`
}
