import type { RowsJson, SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import type { ChartConfigJson } from '../../drawing/chart/chart-json.ts'
import type { Box, FigureText, ShapeFigure } from '../../drawing/figure.ts'
import {
  type Affordable,
  type AffordableFigure,
  type CoverLimits,
  lettersOfChart,
  PaintBudget,
} from '../../drawing/paint-budget.ts'
import { isElement, type XmlElement } from '../../xml/xml-element.ts'
import type { Position } from './position.ts'

/** px of a sheet that are seen at once */
const screen = { width: 1000, height: 800 }
/** px; drawings on the same part of a sheet may be seen together */
const partHeight = 2000
/** Higher drawings count as if all of them met. */
const mostParts = 10

/** px */
const usualRow = 20

/** In pictures, as which sheets show shapes, all takes longer. */
const most: CoverLimits = { shaded: 3, blended: 10, covered: 40 }

/** A browser lays out as many letters in the time that a text takes it besides its own. */
const lettersOfBox = 100
/** and so many more where it fills the screen */
const lettersOfScreen = 10_000

/** Keeps what is painted of a sheet's drawings within bounds, wherever the sheet is looked at. */
export class SheetPaint {
  readonly #budgets = new Map<number, PaintBudget>()
  readonly #rows: RowTops

  constructor({ rows, global }: Pick<SheetSnapshot, 'rows' | 'global'>) {
    this.#rows = new RowTops(rows ?? {}, global?.h ?? usualRow)
  }

  /** The figure of a drawing there, without what would be too much. */
  reduce(figure: ShapeFigure, pos: Position): AffordableFigure {
    const letters = figure.text
      ? lettersOfBox +
        lettersOfScreen * shareOfScreen(figure.box) +
        countLetters(figure.text.content)
      : 0
    const reduceIn = (budget: PaintBudget, one: ShapeFigure): AffordableFigure => {
      if (!one.text || budget.addLetters(letters)) return budget.reduce(one)
      const { text: _, ...silent } = one
      return budget.reduce(silent)
    }
    const [first, ...others] = this.#budgetsAt(pos)
    return others.reduce((reduced, budget) => reduceIn(budget, reduced), reduceIn(first, figure))
  }

  /** Undefined for a chart there that would be too much. */
  admit(chart: ChartConfigJson, box: Box, pos: Position): Affordable<ChartConfigJson> | undefined {
    const budgets = this.#budgetsAt(pos)
    const isAdmitted = budgets.every(budget => budget.admit({ box }, lettersOfChart) !== undefined)
    return isAdmitted ? (chart as Affordable<ChartConfigJson>) : undefined
  }

  /** False for a control there that would be too much. */
  addControl(control: XmlElement, pos: Position): boolean {
    const letters = lettersOfBox + countLetters(control)
    return this.#budgetsAt(pos).every(budget => budget.addLetters(letters))
  }

  /** Those of the parts of the sheet that a drawing reaches into. */
  #budgetsAt(pos: Position): [PaintBudget, ...PaintBudget[]] {
    const top = pos.type === 0 ? pos.top : this.#rows.topOf(pos.from.row)
    const bottom = pos.type === 2 ? this.#rows.topOf(pos.to.row) : top + pos.height
    const first = Math.floor(top / partHeight)
    const last = Math.max(first, Math.floor(bottom / partHeight))
    if (last - first >= mostParts) return [this.#budgetOf(-1)]
    const others = Array.from({ length: last - first }, (_, at) => this.#budgetOf(first + 1 + at))
    return [this.#budgetOf(first), ...others]
  }

  #budgetOf(part: number): PaintBudget {
    const budget = this.#budgets.get(part) ?? new PaintBudget(screen, most)
    this.#budgets.set(part, budget)
    return budget
  }
}

/** Where rows begin, in px. */
class RowTops {
  readonly #usual: number
  /** up to the first row below which all have their usual height */
  readonly #tops = [0]

  constructor(rows: RowsJson, usual: number) {
    this.#usual = usual
    const last = Object.keys(rows).reduce((most, row) => Math.max(most, Number(row)), -1)
    for (let row = 0; row <= last; row++) {
      const { hidden, h } = rows[row] ?? {}
      this.#tops.push(this.#tops[row]! + (hidden ? 0 : h || usual))
    }
  }

  topOf(row: number): number {
    const known = Math.min(row, this.#tops.length - 1)
    return this.#tops[known]! + (row - known) * this.#usual
  }
}

const shareOfScreen = ({ width, height }: Box): number =>
  Math.min(1, Math.abs(width) / screen.width) * Math.min(1, Math.abs(height) / screen.height)

function countLetters(content: FigureText['content']): number {
  if ('words' in content) return content.words.length
  return content.children.reduce(
    (sum, child) => sum + (isElement(child) ? countLetters(child) : child.length),
    0,
  )
}
