import { Allowance } from '#common/painting/allowance.ts'
import { layoutCosts as costs, mostOfFile, mostOfPage } from '#common/painting/costs.ts'
import { PageBudget } from '#common/painting/page-budget.ts'
import type { RowsJson, SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import {
  type Affordable,
  type AffordableFigure,
  admitChart,
  reduceFigure,
} from '../../drawing/affordable-figure.ts'
import type { ChartConfigJson } from '../../drawing/chart/chart-json.ts'
import type { Box, FigureText, ShapeFigure } from '../../drawing/figure.ts'
import { isElement, type XmlElement } from '../../xml/xml-element.ts'
import { usualRowHeight } from '../sheets/sheet-size.ts'
import type { Position } from './position.ts'

/** px of a sheet that are seen at once */
const screen = { width: 1000, height: 800 }
/** px; drawings on the same part of a sheet may be seen together */
const partHeight = 2000
/** Higher drawings count as if all of them met. */
const mostParts = 10
/** The number of the part in which such drawings are counted */
const wholeSheet = -1

/** ms. A text in a picture takes so much longer where it fills the screen. */
const textOfScreen = 40

/** Keeps what is painted of a sheet's drawings within bounds, wherever the sheet is looked at. */
export class SheetPaint {
  readonly #budgets = new Map<number, PageBudget>()
  /** All drawings stay in memory, as the slides of a deck do. */
  readonly #whole = new Allowance(mostOfFile.layout)
  readonly #part: string
  readonly #rows: RowTops

  constructor(part: string, { rows, global }: Pick<SheetSnapshot, 'rows' | 'global'>) {
    this.#part = part
    this.#rows = new RowTops(rows ?? {}, global?.h ?? usualRowHeight)
  }

  /** False for a drawing there that would be too much. Each is an element, which moves with its cells. */
  addDrawing(pos: Position): boolean {
    return this.#layOut('drawings', costs.shape, pos)
  }

  /** The figure of a drawing there, without what would be too much. */
  reduce(figure: ShapeFigure, pos: Position): AffordableFigure {
    const { text, ...silent } = figure
    const cost = text
      ? costOfBox + textOfScreen * shareOfScreen(figure.box) + costOfText(text.content)
      : 0
    const isMute = text && !this.#layOut('texts', cost, pos)
    const [first, ...others] = this.#budgetsAt(pos)
    return others.reduce(reduceFigure, reduceFigure(isMute ? silent : figure, first))
  }

  /** Undefined for a chart there that would be too much. */
  admit(chart: ChartConfigJson, box: Box, pos: Position): Affordable<ChartConfigJson> | undefined {
    const isAdmitted = this.#budgetsAt(pos).every(budget => admitChart({ box }, budget))
    return isAdmitted ? (chart as Affordable<ChartConfigJson>) : undefined
  }

  /** False for a control there that would be too much. */
  addControl(control: XmlElement, pos: Position): boolean {
    return this.#layOut('controls', costOfBox + costOfText(control), pos)
  }

  #layOut(what: string, cost: number, pos: Position): boolean {
    return this.#budgetsAt(pos).every(budget => budget.layOut(what, cost))
  }

  /** The budgets of the parts of the sheet that a drawing reaches into. */
  #budgetsAt(pos: Position): [PageBudget, ...PageBudget[]] {
    const top = pos.type === 0 ? pos.top : this.#rows.topOf(pos.from.row)
    const bottom = pos.type === 2 ? this.#rows.topOf(pos.to.row) : top + pos.height
    const first = Math.floor(top / partHeight)
    const last = Math.max(first, Math.floor(bottom / partHeight))
    if (last - first >= mostParts) return [this.#budgetOf(wholeSheet)]
    const others = Array.from({ length: last - first }, (_, at) => this.#budgetOf(first + 1 + at))
    return [this.#budgetOf(first), ...others]
  }

  #budgetOf(part: number): PageBudget {
    const name = `"${this.#part}", ${Math.max(part, 0) * partHeight} px down,`
    const budget =
      this.#budgets.get(part) ?? new PageBudget(name, screen, this.#whole.part(mostOfPage.object))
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

const costOfBox = costs.box + costs.line

const costOfText = (content: FigureText['content']): number => costs.letter * countLetters(content)

function countLetters(content: FigureText['content']): number {
  if ('words' in content) return content.words.length
  return content.children.reduce(
    (sum, child) => sum + (isElement(child) ? countLetters(child) : child.length),
    0,
  )
}
