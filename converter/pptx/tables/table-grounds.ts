import { layoutCosts } from '#common/painting/costs.ts'
import { mixColors, type PaintColor } from '../../drawing/color/paint-color.ts'
import { type Fill, isPicture } from '../../drawing/figure.ts'
import { findFill, paintOf, readFill } from '../../drawing/read-fill.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { PageContext } from '../pages/page-context.ts'
import type { CellPlace, StyledCell } from './table-regions.ts'

interface Ground {
  readonly fill: Fill
  readonly place: CellPlace
}

/** What is behind the cells of a table. The engine fills them with plain colours alone, so shapes below the table show the rest. */
export class TableGrounds {
  /** what such shapes show, back to front */
  readonly drawn: Ground[] = []
  readonly #context: PageContext
  /** the table's own colour, below all cells; undefined where something else fills it, which is one of `drawn` then */
  readonly #background: PaintColor | undefined

  /** `fill` is that of the whole table, which has this `place`. */
  constructor(fill: Fill, place: CellPlace, context: PageContext) {
    this.#context = context
    if (isPlain(fill)) this.#background = fill
    else this.drawn.push({ fill, place })
  }

  /** The plain colour behind a cell. Has to be asked in the order in which cells lie over each other. */
  colorOf(
    properties: XmlElement | undefined,
    style: StyledCell,
    place: CellPlace,
  ): PaintColor | undefined {
    const { page, paint } = this.#context
    const own = findFill(properties)
    const fill = own ? readFill(own, page.source) : style.fill
    // Where the page has no room for a gradient or picture, the cell has the plain colour that comes nearest.
    const isDrawnApart = !isPlain(fill) && paint.layOut('colours of cells', layoutCosts.box)
    if (!isDrawnApart) return laidOver(paintOf(fill), this.#background)
    this.drawn.push({ fill, place })
    return undefined
  }
}

const isPlain = (fill: Fill): fill is PaintColor | undefined =>
  !fill || !(isPicture(fill) || 'blend' in fill)

/** The colour that is seen where a cell's own one, which may be half transparent, lies on the table's. */
function laidOver(
  fill: PaintColor | undefined,
  ground: PaintColor | undefined,
): PaintColor | undefined {
  if (!fill || fill.opacity === 0) return ground
  if (!ground || fill.opacity === 1) return fill
  const rest = ground.opacity * (1 - fill.opacity)
  const { color } = mixColors([
    { ...fill, weight: fill.opacity },
    { ...ground, weight: rest },
  ])
  return { color, opacity: fill.opacity + rest }
}
