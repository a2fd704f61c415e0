import type { ShapeFigure } from '../../drawing/figure.ts'
import type { PageObject } from '../objects/page-object.ts'
import { isBoxShadow } from '../objects/shadow.ts'
import type { SlideSize } from './page-context.ts'

/** Each takes a browser some milliseconds, whenever it comes into view. */
const MOST_SHADOWS = 300

/**
 * How many times all shadows of a page may cover it, in all. Each time takes a browser 0.1 s where it has to
 * find the outline by itself.
 */
const MOST_SHADED = 10

/** The same for gradients and patterns, which take a tenth of that. */
const MOST_BLENDED = 50

/**
 * How far all outlines of a page may lead up and down, in px: a browser stands still while it paints more.
 * Detailed maps have tens of thousands of lines, but short ones.
 */
const MOST_CLIMB = 1_000_000

/**
 * What a browser can paint of one page without keeping people waiting. It paints all of a page anew when any
 * part of it changes, and answers to nobody until that is done.
 */
export class PaintBudget {
  readonly #page: SlideSize
  #shadows = 0
  /** in pages, as the next one */
  #shaded = 0
  #blended = 0
  #climb = 0

  constructor(page: SlideSize) {
    this.#page = page
  }

  /** The object, without what would be too much. Its text stays. */
  reduce(object: PageObject): PageObject {
    const { figure } = object
    if (figure.kind !== 'shape') return object
    return { ...object, figure: this.#reduceShadow(this.#reduceBlends(this.#reducePaths(figure))) }
  }

  #reducePaths(figure: ShapeFigure): ShapeFigure {
    const climb = this.#climb + climbOf(figure)
    if (climb > MOST_CLIMB) {
      const definition = { ...figure.outline.definition, pathList: [] }
      return { ...figure, outline: { ...figure.outline, definition } }
    }
    this.#climb = climb
    return figure
  }

  #reduceBlends(figure: ShapeFigure): ShapeFigure {
    const { fill, line } = figure
    const isFillBlended = fill !== undefined && 'blend' in fill
    if (!isFillBlended && !line?.blend) return figure
    const blended = this.#blended + this.#shareOfPage(figure, 0)
    if (blended > MOST_BLENDED) {
      // The plain colours are those that come nearest.
      return {
        ...figure,
        fill: isFillBlended ? { color: fill.color, opacity: fill.opacity } : fill,
        line: line && { ...line, blend: undefined },
      }
    }
    this.#blended = blended
    return figure
  }

  #reduceShadow(figure: ShapeFigure): ShapeFigure {
    const { shadow } = figure
    if (!shadow) return figure
    // It reaches beyond each side by one and a half times what its edge fades over.
    const added = isBoxShadow(figure) ? 0 : this.#shareOfPage(figure, 3 * shadow.blur)
    if (this.#shadows >= MOST_SHADOWS || this.#shaded + added > MOST_SHADED) {
      return { ...figure, shadow: undefined }
    }
    this.#shadows++
    this.#shaded += added
    return figure
  }

  /** Nothing is painted beyond the page. Groups can turn sizes negative. */
  #shareOfPage({ box }: ShapeFigure, more: number): number {
    const share = (side: 'width' | 'height') =>
      Math.min((Math.abs(box[side]) + more) / this.#page[side], 1)
    return share('width') * share('height')
  }
}

/** Lines that lead far out of the page cost no more than those that cross it. */
const MOST_STEP = 1000

function climbOf({ outline, box }: ShapeFigure): number {
  let climb = 0
  for (const { h, paths } of outline.definition?.pathList ?? []) {
    const scale = Math.abs(box.height / (h || 1))
    let from = 0
    for (const { point, points = [] } of paths) {
      for (const { y } of point ? [point] : points) {
        climb += Math.min(Math.abs(Number(y) - from) * scale, MOST_STEP)
        from = Number(y)
      }
    }
  }
  return climb
}
