import { parseHex, toHex } from '../../drawing/color/paint-color.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import type { SheetColors } from '../styles/sheet-colors.ts'

/** Where a colour of the scale stands. */
export interface Stop {
  /** "min", "max", "percent", "percentile", or another one where `value` is the number itself */
  readonly kind: string
  /** in percent for "percent" and "percentile", without a meaning for "min" and "max" */
  readonly value: number
  /** "#rrggbb" */
  readonly color: string
}

interface PlacedStop {
  readonly at: number
  readonly color: string
}

/** Colours between two stops. More would make more looks than anybody can tell apart. */
const shades = 32

/** Programs offer two or three. Each number of a scale is compared with all of them. */
const mostStops = 20

/** Undefined for a rule that is no scale, a scale with formulas for its stops, or one that no program makes. */
export function readStops(rule: XmlElement, colors: SheetColors): readonly Stop[] | undefined {
  const scale = childElement(rule, 's:colorScale')
  const painted = childrenNamed(scale, 's:color').map(color => colors.read(color))
  const stops = childrenNamed(scale, 's:cfvo').flatMap(({ attributes }, at): Stop[] => {
    const { type = 'num', val = '' } = attributes
    const color = painted[at]
    return color ? [{ kind: type, value: Number(val), color }] : []
  })
  if (stops.length < 2 || stops.length > mostStops) return undefined
  return stops.every(({ value }) => Number.isFinite(value)) ? stops : undefined
}

/** The numbers at which the colours of a scale stand, by all numbers in its cells. */
export function placeStops(
  stops: readonly Stop[],
  numbers: readonly { readonly value: number }[],
): PlacedStop[] {
  const sorted = Float64Array.from(numbers, ({ value }) => value).sort()
  const least = sorted[0] ?? 0
  const most = sorted.at(-1) ?? 0
  const place = ({ kind, value }: Stop): number => {
    if (kind === 'min') return least
    if (kind === 'max') return most
    if (kind === 'percent') return least + ((most - least) * value) / 100
    return kind === 'percentile' ? percentileOf(sorted, value / 100) : value
  }
  return stops.map(stop => ({ at: place(stop), color: stop.color }))
}

/** Where the percentile falls between two numbers, it lies between them in proportion. */
function percentileOf(sorted: Float64Array, share: number): number {
  const place = Math.min(Math.max(share, 0), 1) * (sorted.length - 1)
  const below = sorted[Math.floor(place)] ?? 0
  const above = sorted[Math.ceil(place)] ?? below
  return below + (above - below) * (place % 1)
}

/** Six hex digits. Beyond the ends of the scale all is of one colour. */
export function colorAt(stops: readonly PlacedStop[], value: number): string {
  const next = stops.findIndex(stop => value <= stop.at)
  const [from, to] = [stops[next - 1], stops[next]]
  // Before the first stop, or behind the last one
  if (!from || !to) return (to ?? stops.at(-1)!).color.slice(1)
  const share = Math.round(((value - from.at) / (to.at - from.at)) * shades) / shades
  return colorBetween(from.color, to.color, share)
}

/** Of "#rrggbb", as six hex digits. */
export function colorBetween(from: string, to: string, share: number): string {
  const [start, end] = [parseHex(from), parseHex(to)]
  const mix = (at: 0 | 1 | 2) => start[at] + (end[at] - start[at]) * share
  return toHex([mix(0), mix(1), mix(2)]).slice(1)
}
