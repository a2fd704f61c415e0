import { once } from 'es-toolkit'
import { isDefined } from '#common/is-defined.ts'
import { parseHex, toHex } from '../../drawing/color/paint-color.ts'
import { readFlag } from '../../drawing/read-values.ts'
import { childElement, childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { type Area, isInside, readAreas } from '../area.ts'
import type { CellTable } from '../cells/read-cells.ts'
import type { UncomputedCells } from '../cells/uncomputed-cells.ts'
import type { CellStyles } from '../styles/cell-styles.ts'
import type { SheetColors } from '../styles/sheet-colors.ts'
import { readNumberTest } from './number-test.ts'
import { orderOf } from './rule-order.ts'

/** Where a colour of the scale stands. */
export interface Stop {
  /** "min", "max", "percent", "percentile", or another one where `value` is the number itself */
  readonly kind: string
  /** in percent for "percent" and "percentile", without a meaning for "min" and "max" */
  readonly value: number
  /** "#rrggbb" */
  readonly color: string
}

interface ColorScale {
  readonly areas: readonly Area[]
  readonly stops: readonly Stop[]
}

/** A rule that keeps scales from the numbers for which it holds. */
interface StoppingTest {
  readonly areas: readonly Area[]
  readonly holds: (value: number) => boolean
}

interface PlacedStop {
  readonly at: number
  readonly color: string
}

interface ScaledNumber {
  readonly row: number
  readonly col: number
  readonly value: number
  /** A more important rule has coloured its cell, or left it as it is. */
  isSettled: boolean
}

/** Colours between two stops. More would make more looks than anybody can tell apart. */
const shades = 32

/** Comparisons of numbers with areas, for all scales of a sheet. 100 scales and a million numbers take half of them. */
const mostComparisons = 200_000_000
/** The same for rules that stop scales. Workbooks from before 2007 have them by the thousand. */
const mostStopComparisons = 20_000_000

/**
 * The scales of a sheet. Each fills cells by their numbers, as in a heat map. The engine knows no such rule, so the cells
 * take on the colours that their stored values have. Where some have none, `listShades` gives it rules that it knows.
 */
export class ColorScales {
  /** The least important one first. That is a scale: tests that are less important than all scales stop none of them. */
  readonly #rules: readonly (ColorScale | StoppingTest)[]
  readonly #numbers: ScaledNumber[] = []

  constructor(root: XmlElement, colors: SheetColors) {
    const rules = childrenNamed(root, 's:conditionalFormatting')
      .flatMap(group => {
        // Thousands of rules may share as many areas.
        const listAreas = once(() => readAreas(group.attributes.sqref))
        return childrenNamed(group, 's:cfRule').map(rule => ({ rule, listAreas }))
      })
      .map(({ rule, listAreas }, index) => ({
        read: readScale(rule, listAreas, colors) ?? readStoppingTest(rule, listAreas),
        order: orderOf(rule, index),
      }))
      .sort((a, b) => b.order - a.order)
      .map(({ read }) => read)
      .filter(isDefined)
    const first = rules.findIndex(rule => 'stops' in rule)
    this.#rules = first === -1 ? [] : rules.slice(first)
  }

  get isEmpty(): boolean {
    return this.#rules.length === 0
  }

  /** A number that a cell of the sheet shows. */
  add(row: number, col: number, value: number): void {
    this.#numbers.push({ row, col, value, isSettled: false })
  }

  /** Once all numbers are added: the ends of a scale depend on them. */
  paint(cells: CellTable, styles: CellStyles, uncomputed: UncomputedCells): void {
    let comparisons = 0
    let stopComparisons = 0
    for (const rule of this.#rules.toReversed()) {
      const { areas } = rule
      const count = areas.length * this.#numbers.length
      if ('holds' in rule) {
        stopComparisons += count
        if (stopComparisons < mostStopComparisons) this.#settleStopped(rule)
        continue
      }
      comparisons += count
      if (comparisons > mostComparisons) return
      const numbers = this.#numbers.filter(({ row, col }) =>
        areas.some(area => isInside(area, row, col)),
      )
      // Where scales lie over each other, only the most important one is seen.
      const seen = numbers.filter(({ isSettled }) => !isSettled)
      if (seen.length === 0) continue
      // The engine colours these cells itself, by the rules of `listShades`.
      if (uncomputed.isAnyIn(areas)) {
        for (const number of seen) number.isSettled = true
        continue
      }
      const placed = placeStops(rule.stops, numbers)
      for (const number of seen) {
        number.isSettled = true
        const cell = cells[number.row]?.[number.col]
        const fill = cell && colorAt(placed, number.value)
        if (fill) cell.s = styles.change(cell.s, `scale ${fill}`, format => ({ ...format, fill }))
      }
    }
  }

  #settleStopped({ areas, holds }: StoppingTest): void {
    for (const number of this.#numbers) {
      const { row, col, value, isSettled } = number
      if (isSettled || !holds(value)) continue
      number.isSettled = areas.some(area => isInside(area, row, col))
    }
  }
}

function readScale(
  rule: XmlElement,
  listAreas: () => readonly Area[],
  colors: SheetColors,
): ColorScale | undefined {
  const stops = readStops(rule, colors)
  return stops && { areas: listAreas(), stops }
}

/** Programs offer two or three. Each number of a scale is compared with all of them. */
const mostStops = 20

/** Undefined for a rule that is no scale, or one that no program makes. */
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

function readStoppingTest(
  rule: XmlElement,
  listAreas: () => readonly Area[],
): StoppingTest | undefined {
  const holds = readFlag(rule.attributes.stopIfTrue) ? readNumberTest(rule) : undefined
  return holds && { areas: listAreas(), holds }
}

function placeStops(stops: readonly Stop[], numbers: readonly ScaledNumber[]): PlacedStop[] {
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
function colorAt(stops: readonly PlacedStop[], value: number): string {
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
