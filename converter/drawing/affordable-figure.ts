import { paintingCosts as costs, layoutCosts } from '#common/painting/costs.ts'
import type { PageBudget } from '#common/painting/page-budget.ts'
import { customGeometryType } from '#office/drawing/geometry/shape-types.ts'
import { isPicture, type Outline, type ShapeFigure } from './figure.ts'
import { measureOutline, type OutlineMeasures } from './measure-outline.ts'
import { ornaments } from './ornaments.ts'
import { type Boxed, paintedArea } from './painted-area.ts'

declare const affordable: unique symbol

/**
 * A figure that the budget of its page has let through. Functions that draw figures take only such ones, so that nothing
 * of a file is drawn without asking the budget first.
 */
export type Affordable<Figure> = Figure & { readonly [affordable]: true }
export type AffordableFigure = Affordable<ShapeFigure>

const emptyOutline: Outline = { type: customGeometryType, definition: { pathList: [] } }

/** The figure, without what would be too much for its page. Its text stays. */
export function reduceFigure(figure: ShapeFigure, budget: PageBudget): AffordableFigure {
  const measures = measureOutline(figure)
  let reduced = withOutline(figure, measures, budget)
  for (const { what, costOf, without } of ornaments) {
    const cost = costOf(reduced, budget, measures)
    if (cost !== undefined && !budget.adorn(what, cost)) reduced = without(reduced)
  }
  return reduced as AffordableFigure
}

/** Undefined for a chart that would be too much. */
export function admitChart<Figure extends Boxed>(
  figure: Figure,
  budget: PageBudget,
): Affordable<Figure> | undefined {
  const isAdmitted =
    budget.layOut('charts', layoutCosts.chart) &&
    budget.paint('charts', costs.canvasArea * paintedArea(figure, budget))
  return isAdmitted ? (figure as Affordable<Figure>) : undefined
}

function withOutline(
  figure: ShapeFigure,
  measures: OutlineMeasures,
  budget: PageBudget,
): ShapeFigure {
  const isPictured = isPicture(figure.fill)
  const ofFill = costOfFill(figure, measures, budget)
  const ofOutline = costs.shape + measures.lineCount * costs.outlineLine
  const cost = ofOutline + ofFill + costOfLine(figure, measures, budget)
  if (budget.paint(isPictured ? 'pictures' : 'shapes', cost)) return figure
  // Browsers would load a picture even where nothing of it is seen.
  return { ...figure, outline: emptyOutline, ...(isPictured && { fill: undefined }) }
}

function costOfFill(figure: ShapeFigure, { climb }: OutlineMeasures, budget: PageBudget): number {
  const { fill, box } = figure
  if (!fill) return 0
  const area = paintedArea(figure, budget)
  if (isPicture(fill)) return costs.pictureArea * area
  const rows = Math.max(Math.abs(box.height), 1)
  return costs.area * area + (costs.meeting * climb ** 2) / rows
}

function costOfLine(
  { line }: ShapeFigure,
  { seenLength }: OutlineMeasures,
  { size }: PageBudget,
): number {
  if (!line) return 0
  const area = Math.min((seenLength + line.width) * line.width, size.width * size.height)
  return costs.lineLength * seenLength + costs.area * area
}
