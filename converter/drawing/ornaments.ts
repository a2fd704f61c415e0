import { paintingCosts as costs } from '#common/painting/costs.ts'
import type { PageBudget } from '#common/painting/page-budget.ts'
import { shadowCorner } from './box-shadow.ts'
import type { Line, Shadow, ShapeFigure } from './figure.ts'
import type { OutlineMeasures } from './measure-outline.ts'
import { type Boxed, paintedArea } from './painted-area.ts'

/** px. Browsers paint an area in tiles of about that height, and blur each with all that reaches into it. */
const tileHeight = 256
/** Browsers blur the shadow of a box without looking for an outline: that takes at least this share of what others take. */
const leastOfBoxShadow = 0.1
/** px. A box whose shadow fades over so much, or more, costs as much as any other figure with that shadow. */
const widestBlurOfBox = 100
/** The figure, the mask that fades and what is seen through it */
const layersOfSoftEdge = 3

/** The shadow is that of an area all around the figure, which is blurred first and then cut to the figure. */
const layersOfInnerShadow = 2

interface Ornament {
  /** what the console calls it */
  readonly what: string
  /** Undefined for a figure that has none. */
  readonly costOf: (
    figure: ShapeFigure,
    budget: PageBudget,
    measures: OutlineMeasures,
  ) => number | undefined
  readonly without: (figure: ShapeFigure) => ShapeFigure
}

/** What a figure can do without; first what people would miss most */
export const ornaments: readonly Ornament[] = [
  {
    what: 'gradients and patterns',
    costOf: (figure, budget) =>
      hasBlend(figure) ? costs.blend + costs.blendArea * paintedArea(figure, budget) : undefined,
    // The plain colours are those that come nearest.
    without: ({ fill, line, ...figure }) => ({
      ...figure,
      fill: fill && 'blend' in fill ? { color: fill.color, opacity: fill.opacity } : fill,
      line: line && { ...line, blend: undefined },
    }),
  },
  {
    what: 'dashes',
    costOf: ({ line }, _, { length }) => line?.dashes && costOfDashes(line, length),
    without: figure => ({ ...figure, line: figure.line && { ...figure.line, dashes: undefined } }),
  },
  {
    what: 'soft edges',
    costOf: (figure, budget) =>
      figure.softEdge && layersOfSoftEdge * costOfBlur(figure, 2 * figure.softEdge, budget),
    without: figure => ({ ...figure, softEdge: undefined }),
  },
  {
    what: 'shadows',
    costOf: (figure, budget) =>
      figure.innerShadow &&
      layersOfInnerShadow * costOfBlur(figure, figure.innerShadow.blur, budget),
    without: figure => ({ ...figure, innerShadow: undefined }),
  },
  {
    what: 'shadows',
    costOf: (figure, budget) => figure.shadow && costOfShadow(figure, figure.shadow, budget),
    without: figure => ({ ...figure, shadow: undefined }),
  },
  {
    what: 'reflections',
    // The figure is drawn a second time, upside down, and faded.
    costOf: (figure, budget) => figure.reflection && costs.fadedArea * paintedArea(figure, budget),
    without: figure => ({ ...figure, reflection: undefined }),
  },
  {
    what: 'shadows of letters',
    costOf: (figure, budget) => figure.text?.shadow && costOfBlur(figure, 0, budget),
    without: figure => ({ ...figure, text: figure.text && { ...figure.text, shadow: undefined } }),
  },
]

const hasBlend = ({ fill, line }: ShapeFigure): boolean =>
  Boolean((fill && 'blend' in fill) || line?.blend)

function costOfDashes({ dashes = [], cap }: Line, length: number): number {
  const period = dashes.reduce((sum, dash) => sum + dash, 0)
  const count = period > 0 ? (length / period) * (dashes.length / 2) : 0
  return count * (cap === 'round' ? costs.roundDash : costs.dash)
}

/** `reach` is by how many px the blurred area is wider and higher than the figure. */
function costOfBlur(figure: Boxed, reach: number, budget: PageBudget): number {
  const area = paintedArea(figure, budget, reach) * (1 + reach / tileHeight)
  return costs.blur + costs.blurArea * area
}

function costOfShadow(figure: ShapeFigure, { blur }: Shadow, budget: PageBudget): number {
  // The shadow reaches beyond each side of the figure by one and a half times what its edge fades over.
  const whole = costOfBlur(figure, 3 * blur, budget)
  const shareOfBox = Math.max(leastOfBoxShadow, Math.min(blur / widestBlurOfBox, 1))
  return shadowCorner(figure) ? shareOfBox * whole : whole
}
