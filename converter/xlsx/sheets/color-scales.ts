import { once } from 'es-toolkit'
import { isDefined } from '#common/is-defined.ts'
import { readFlag } from '../../drawing/read-values.ts'
import { childrenNamed, type XmlElement } from '../../xml/xml-element.ts'
import { type Area, isInside, readAreas } from '../area.ts'
import type { CellTable } from '../cells/read-cells.ts'
import type { UncomputedCells } from '../cells/uncomputed-cells.ts'
import type { CellStyles } from '../styles/cell-styles.ts'
import type { SheetColors } from '../styles/sheet-colors.ts'
import { readNumberTest } from './number-test.ts'
import { orderOf } from './rule-order.ts'
import { colorAt, placeStops, readStops, type Stop } from './scale-stops.ts'

interface ColorScale {
  readonly areas: readonly Area[]
  readonly stops: readonly Stop[]
}

/** A rule that keeps scales from the numbers for which it holds. */
interface StoppingTest {
  readonly areas: readonly Area[]
  readonly holds: (value: number) => boolean
}

interface ScaledNumber {
  readonly row: number
  readonly col: number
  readonly value: number
  /** A more important rule has coloured its cell, or left it as it is. */
  isSettled: boolean
}

/** Comparisons of numbers with areas, for all scales of a sheet. 100 scales and a million numbers take half of them. */
const mostComparisons = 200_000_000
/** The same for rules that stop scales. Workbooks from before 2007 have them by the thousand. */
const mostStopComparisons = 20_000_000

/**
 * The scales of a sheet. Each fills cells by their numbers, as in a heat map. The engine knows no such rule, so the cells
 * take on the colours that their stored values have. Where some have none, `listShades` gives it rules that it knows.
 */
export class ColorScales {
  /** The most important one first. The last is a scale: tests that are less important than all scales stop none of them. */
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
      .sort((a, b) => a.order - b.order)
      .map(({ read }) => read)
      .filter(isDefined)
    this.#rules = rules.slice(0, rules.findLastIndex(rule => 'stops' in rule) + 1)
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
    for (const rule of this.#rules) {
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

function readStoppingTest(
  rule: XmlElement,
  listAreas: () => readonly Area[],
): StoppingTest | undefined {
  const holds = readFlag(rule.attributes.stopIfTrue) ? readNumberTest(rule) : undefined
  return holds && { areas: listAreas(), holds }
}
