import { readArea } from '../../xlsx/area.ts'
import { makeElement } from '../../xml/make-element.ts'
import { childElement, elements, ownText, type XmlElement } from '../../xml/xml-element.ts'
import { plainText } from '../plain-text.ts'
import { convertFormula } from '../sheets/formula.ts'
import { listTableParts, repeated } from '../table-parts.ts'
import {
  type ChartCell,
  type CopiedPoints,
  makeNumbers,
  makeWords,
  mostPoints,
} from './copied-points.ts'

const localTable = 'local-table'
const mostCells = 1_000_000

/** The copy of its values that a chart brings along, and the cells that they come from. */
export class ChartCells {
  readonly #rows: (readonly ChartCell[])[] = []
  /** By range, the place of its copy among `#rows`. The first cell of each copy names the range that it is of. */
  readonly #copies = new Map<string, { readonly row: number; readonly col: number }>()

  constructor(chart: XmlElement) {
    const table = childElement(chart, 'table:table')
    const rows = table ? listTableParts(table, 'table:table-row') : []
    let free = mostCells
    for (const row of rows.slice(0, mostPoints)) {
      if (free === 0) break
      const cells = elements(row).flatMap(repeated).slice(0, free)
      free -= cells.length
      this.#rows.push(cells.map((cell, col) => this.#readCell(cell, this.#rows.length, col)))
    }
  }

  #readCell(cell: XmlElement, row: number, col: number): ChartCell {
    const origin = childElement(childElement(cell, 'draw:g'), 'svg:desc')
    if (origin) this.#copies.set(ownText(origin), { row, col })
    const number = Number.parseFloat(cell.attributes['office:value'] ?? '')
    return {
      number: Number.isFinite(number) ? number : undefined,
      text: plainText(cell),
      isStart: origin !== undefined,
    }
  }

  /** The words below an axis. Cells that aren't formatted themselves are shown in the format of the axis. */
  categories(range: string | undefined, format: string | undefined): XmlElement | undefined {
    const isBare = ({ number, text }: ChartCell) => text === '' || Number(text) === number
    const hasNumbers = format && range && this.#find(range)?.every(isBare)
    return hasNumbers
      ? this.#reference('c:cat', range, cells => makeNumbers(cells, format))
      : this.words('c:cat', range)
  }

  /** Words that stand in cells, such as the name of a series, as an element such as `c:tx`. Undefined without a range. */
  words(name: string, range: string | undefined): XmlElement | undefined {
    return this.#reference(name, range, makeWords)
  }

  /** The numbers that a series takes from cells, as an element such as `c:val`. Undefined without a range. */
  numbers(name: string, range: string | undefined): XmlElement | undefined {
    return this.#reference(name, range, makeNumbers)
  }

  #reference(
    name: string,
    range: string | undefined,
    makePoints: (cells: readonly ChartCell[]) => CopiedPoints,
  ): XmlElement | undefined {
    if (!range) return undefined
    const cells = this.#find(range)
    const { kind, points } = makePoints(cells ?? [])
    if (range.startsWith(localTable)) {
      return makeElement(name, {}, [makeElement(`c:${kind}Lit`, {}, points)])
    }
    const formula = makeElement('c:f', {}, [convertFormula(`[${range}]`)])
    const cache = cells && makeElement(`c:${kind}Cache`, {}, points)
    return makeElement(name, {}, [makeElement(`c:${kind}Ref`, {}, [formula, cache])])
  }

  /** Those in the copy that the chart has of a range */
  numbersOf(range: string): readonly number[] {
    return (this.#find(range) ?? []).flatMap(({ number }) => number ?? [])
  }

  #find(range: string): readonly ChartCell[] | undefined {
    if (range.startsWith(localTable)) {
      const area = readArea(range.replaceAll(localTable, '').replaceAll('.', ''))
      if (!area) return undefined
      return this.#rows
        .slice(area.top, area.bottom + 1)
        .flatMap(row => row.slice(area.left, area.right + 1))
    }
    const copy = this.#copies.get(range)
    if (!copy) return undefined
    // The end may leave out the sheet.
    const [from, to = from] = range.split(':').map(end => end.split('.').at(-1))
    if (from === to && isCell.test(from ?? '')) {
      return this.#rows[copy.row]!.slice(copy.col, copy.col + 1)
    }
    // Series stand below each other as well as side by side: a copy ends where the next one begins.
    const down = untilNext(this.#rows.slice(copy.row).flatMap(row => row[copy.col] ?? []))
    const across = untilNext(this.#rows[copy.row]!.slice(copy.col))
    return across.length > down.length ? across : down
  }
}

/** Other programs' data, such as pivot tables, have names instead. */
const isCell = /^\$?[a-z]+\$?\d+$/i

function untilNext(cells: readonly ChartCell[]): readonly ChartCell[] {
  const next = cells.findIndex(({ isStart }, at) => at > 0 && isStart)
  return next < 0 ? cells : cells.slice(0, next)
}
